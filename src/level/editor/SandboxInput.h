#pragma once

#include <functional>

#include "engine/math/Vector2.h"
#include "foundation/Lives.h"

// The pointer and the keys in the level editor: what a press, a drag and a release do.
class SandboxInput {
  public:
    using AddDeltaDelegate = std::function<void(float)>;

    static inline OfEditorVisit<bool> m_ForceIgnoreGrid{false};
    // The press has been used: its release selects nothing.
    static inline OfEditorVisit<bool> m_ignoreNextSelection{false};
    static inline OfEditorVisit<float> m_ContinuousHoldTime{0.0f};
    static inline OfEditorVisit<float> m_NextTickTime{0.0f};

    static void UpdateManual();
    static void Reset() { m_ignoreNextSelection = false; }
    static void IgnoreNextSelection() { m_ignoreNextSelection = true; }
    static void InterruptDrag();  // its release won't be seen: what was moved stays where it is
    static bool EditingRampSpline();
    static bool EditingCustomShape();

    static void ProcessInput();
    static void ProcessLeftClick(engine::Vector2 screenPos);  // picks and drags
    // Begins a box, in the top bar's selection mode.
    static void ProcessRightClick(engine::Vector2 screenPos);
    static void ProcessSelectAction(engine::Vector2 screenPos);
    static void ProcessDelete();
    static void OnDelete();  // asks whether the one shape shall go
    static void ConfirmOnDelete();

    // Once a frame while a button is held: after a while it repeats.
    static void AddDeltaContinuous(float delta, const AddDeltaDelegate& addDeltaDelegate);
    static void UpdateContinuousHold();
};
