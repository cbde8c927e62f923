#pragma once

#include <functional>

#include "engine/math/Vector2.h"
#include "foundation/Lives.h"

// Handles the pointer and the keys in the level editor: selecting, dragging, placing and deleting items.
class SandboxInput {
  public:
    using AddDeltaDelegate = std::function<void(float)>;

    static inline OfEditorVisit<bool> m_ForceIgnoreGrid{false};
    // Set when a press has been handled already, so that its release selects nothing.
    static inline OfEditorVisit<bool> m_ignoreNextSelection{false};
    static inline OfEditorVisit<float> m_ContinuousHoldTime{0.0f};
    static inline OfEditorVisit<float> m_NextTickTime{0.0f};

    static void UpdateManual();
    static void Reset() { m_ignoreNextSelection = false; }
    static void IgnoreNextSelection() { m_ignoreNextSelection = true; }
    // Ends a drag whose release this class won't see. The dragged items stay where they are.
    static void InterruptDrag();
    static bool EditingRampSpline();
    static bool EditingCustomShape();

    static void ProcessInput();
    static void ProcessLeftClick(engine::Vector2 screenPos);  // selects an item and starts to drag it
    // Starts a selection frame, in the top bar's selection mode.
    static void ProcessRightClick(engine::Vector2 screenPos);
    static void ProcessSelectAction(engine::Vector2 screenPos);
    static void ProcessDelete();
    static void OnDelete();  // asks before the selected custom shape is deleted
    static void ConfirmOnDelete();

    // To be called every frame while a button is held. After 0.3 s it calls the delegate again and again.
    static void AddDeltaContinuous(float delta, const AddDeltaDelegate& addDeltaDelegate);
    static void UpdateContinuousHold();
};
