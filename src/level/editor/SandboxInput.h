#pragma once

#include <functional>

#include "engine/math/Vector2.h"
#include "foundation/ScopedState.h"

// Handles the pointer and the keys in the level editor: selecting, dragging, deleting, and drawing a
// selection box.
class SandboxInput {
  public:
    using AddDeltaDelegate = std::function<void(float)>;

    static inline EditorScoped<bool> m_ForceIgnoreGrid{false};  // while the key MOVE_OFF_GRID is held
    // Set when the current press has done something already, so that its release doesn't select anything.
    static inline EditorScoped<bool> m_ignoreNextSelection{false};

    static void UpdateManual();
    static void Reset() { m_ignoreNextSelection = false; }
    static void IgnoreNextSelection() { m_ignoreNextSelection = true; }
    // Ends a drag whose release won't reach the editor. The dragged items stay where they are.
    static void FinalizeMovement();
    static void FinalizeDrag();  // at once, as if the player had let go
    static bool IsDragging();    // selected items, or a new one
    static bool EditingRampSpline();
    static bool EditingCustomShape();

    static void ProcessInput();
    // Selects the item under the pointer and starts to drag the selection.
    static void ProcessLeftClick(engine::Vector2 screenPos);
    // Starts a selection box. Called when the left button goes down in the top bar's selection mode.
    static void ProcessRightClick(engine::Vector2 screenPos);
    static void ProcessSelectAction(engine::Vector2 screenPos);
    static void ProcessDelete();
    static void OnDelete();  // asks the player before the selected custom shape is deleted
    static void ConfirmOnDelete();

    // Repeats a change while a button is held. To be called in every frame of the press: after a short delay
    // it calls `addDeltaDelegate` at regular intervals. Nothing uses this at present.
    static void AddDeltaContinuous(float delta, const AddDeltaDelegate& addDeltaDelegate);
    static void UpdateContinuousHold();

  private:
    static inline EditorScoped<float> m_ContinuousHoldTime{0.0f};
    static inline EditorScoped<float> m_NextTickTime{0.0f};
};
