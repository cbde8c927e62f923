#pragma once

#include <string_view>

#include "engine/math/Vector3.h"

namespace engine {
class SceneObject;
}

// The input that building, the editor and a run share: shortcuts, zooming, panning, and the rules that say
// when each is allowed. It all runs on the unscaled clock.
class GameStateCommonInput {
  public:
    static constexpr float ZOOM_HOLD_INTERVAL_SECS = 0.15f;

    static inline bool m_DebugPan = false;  // logs why the view won't move
    static inline bool m_PanDisabledWaitingForButtonUp = false;
    static inline engine::Vector3 m_InitialClickWorldPosForPan;
    static inline engine::Vector2 m_InitialClickScreenPosForPan;
    static inline bool m_RefreshClickPositionForPan = true;
    static inline float m_NextAllowedZoomInTime = 0.0f;
    static inline float m_NextAllowedZoomOutTime = 0.0f;
    static inline int m_NumTouchesLastFrame = 0;

    static void Process();
    static void ProcessEscapeKeypress();
    static void DoKeyboardProcessing();
    // So that the click that changed the state doesn't pan.
    static void DisableMousePanIfButtonDown();

    // While a window has the keyboard, or the camera is on its way.
    static bool IgnoreKeyboardInput();
    // What is struck while the camera is on its way, or a window closes, acts afterwards; undo, redo and
    // Start do nothing then. A press that a window interrupts is over.
    static void KeepEarlyKeys();
    // Only the panel that was opened last has the keyboard.
    static bool IgnoreKeyboardInputForPanel(const engine::SceneObject& panel);
    static bool AllowedToPanCamera(bool withMouse);
    static bool AllowedToZoomCamera();
    static bool PointerCarriesSomething();
    static int NumFingersToPan();
    static bool CanSaveLoad();
    static void MaybeShowNoPanReason(std::string_view text);

    // A positive delta zooms in.
    static void DoMouseScrollWheel(float delta, bool slow);
    static void DoPinchZoom();
    static void DoZoom(float delta, bool slow);
    static float ApplyScalingFromZorvane1(float increment, float currentSize);
    static void PanWithMouse();
    static void PanWithKeyboard();
    static void MoveOrthoCamera(float xdiff, float ydiff);
};
