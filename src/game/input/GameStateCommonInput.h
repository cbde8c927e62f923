#pragma once

#include <string_view>

#include "engine/math/Vector3.h"

namespace engine {
class SceneObject;
}

// The input that the states BUILD, SANDBOX and SIM share: shortcuts, zooming and panning, and the rules that
// say when they are allowed (GameStateCommonInputRules.cpp). Everything uses real time, because simulated
// time may stand still.
class GameStateCommonInput {
  public:
    static constexpr float ZOOM_HOLD_INTERVAL_SECS = 0.15f;

    static inline bool m_DebugPan = false;  // logs why the camera can't be panned
    static inline bool m_PanDisabledWaitingForButtonUp = false;

    static void Process();
    static void ProcessEscapeKeypress();
    static void DoKeyboardProcessing();
    // Ignores the current press until it ends, so that the click that has changed the state doesn't pan the
    // camera.
    static void DisableMousePanIfButtonDown();

    // Whether the game has to ignore keys, because a window takes them or the camera is moving.
    static bool IgnoreKeyboardInput();
    // Call this at the end of each frame. Keys that are pressed while the camera moves or a window closes are
    // delayed until that is over; only undo, redo and Start are dropped. When a window takes the input,
    // current presses end.
    static void BufferEarlyKeys();
    // Whether this panel has to ignore keys: only the panel that was opened last gets them.
    static bool IgnoreKeyboardInputForPanel(const engine::SceneObject& panel);
    static bool AllowedToPanCamera(bool withMouse);
    static bool AllowedToZoomCamera();
    static bool IsDraggingAnything();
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

  private:
    static void ProcessDrag();
    static void RecordDragOrigin();

    static inline bool m_RefreshClickPositionForPan = true;
    static inline int m_NumTouchesLastFrame = 0;
    static inline engine::Vector3 m_InitialClickWorldPosForPan;
    static inline engine::Vector2 m_InitialClickScreenPosForPan;
    static inline float m_NextAllowedZoomInTime = 0.0f;
    static inline float m_NextAllowedZoomOutTime = 0.0f;
};
