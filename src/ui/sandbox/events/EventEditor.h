#pragma once

#include <vector>

#include "engine/math/Vector2.h"
#include "engine/scene/Ref.h"
#include "foundation/ScopedState.h"
#include "records/sim/EventUnitType.h"

namespace engine {
class Component;
class SceneObject;
}  // namespace engine
class Checkpoint;
class EventStage;
class EventTimeline;
class EventUnit;
class Panel_EventEditor;

// Handles the pointer in the event editor, where the level's author arranges what happens during a run. Each
// row is an EventTimeline, each column in it an EventStage, and each icon an EventUnit. EventEditor selects
// icons, drags them to other stages, which is an undo step, and pans the view.
class EventEditor {
  public:
    static constexpr float DEFAULT_SCREEN_HEIGHT_NORMALIZED = 0.3f;
    static constexpr float MAX_SCREEN_HEIGHT_NORMALIZED = 0.75f;

    // While an icon is dragged: an empty stage at the end of the timeline closest to the pointer. It takes
    // the icon if that is dropped beside all other stages.
    static inline EditorScoped<engine::Ref<EventStage>> m_PendingStage{};
    static inline LevelScoped<engine::Ref<EventUnit>> m_SelectedUnit{};

    static void Init();
    static void Clear();
    static void ExitSandbox();
    static void UpdateManual();

    // Creates the icon for a vehicle that is being dragged out of a tray. The icon follows the pointer.
    static void CreatePendingStage(engine::SceneObject& source, EventUnitType type);
    static void DestroyPendingStage();
    static void RemoveUnit(engine::SceneObject& source);
    static void CancelDrag();  // moves the dragged icon back to its stage
    // Drops the dragged icon, if there is one. Returns true if it is in another stage now.
    static bool FinalizeDrag();

    static void SelectIcon(EventUnit* unit);
    static void SelectIconMatchingGameObject(const engine::SceneObject& source);
    static bool SelectedUnitIsVehicleWithCheckpoint(const Checkpoint* checkpoint);

    // A vehicle can't be on a timeline that one of its own checkpoints starts, and a stage can have only one
    // hydraulics phase.
    static bool CanPlaceUnitOnTimeline(const EventUnit* unit, const EventTimeline* timeline);
    static bool CanPlaceUnitOnStage(const EventUnit* unit, const EventStage* stage);

    static EventUnit* GetMovingIcon() { return m_MovingIcon; }
    static bool IsIconMoving() { return static_cast<bool>(m_MovingIcon); }
    static bool IsPanning() { return m_AllowedToPan; }
    static bool IsMovingCollapseBar();
    static bool PointerOverEventStages();
    static bool PointerOverEventObjects();
    static bool PointerOverEventEditor();
    static bool PointerOverEventCanvas();

  private:
    static Panel_EventEditor& Panel();
    static engine::Vector2 ScreenPositionOf(const engine::Component& widget);
    static void MoveOnScreen(const engine::Component& widget, engine::Vector2 pixels);
    static void ClearDestroyedReferences();
    static void Pan();
    static void OnPress();
    static void OnRelease();
    static void SelectIconAndItsObject(EventUnit& unit);
    static void DeSelectIconOfUnselectedObject();
    static const std::vector<engine::SceneObject*>& HitsAtPointer();
    static EventUnit* GetIconUnderPointer();
    static EventStage* GetStageUnderPointer();

    // Dragging icons. Implemented in EventEditorDragging.cpp.
    static void StartMovingIcon(EventUnit& icon, engine::Vector2 offsetFromPointer);
    static void StartMovingIconOfNewObject();
    static bool IconMovedFromStartPos(const EventUnit& icon);
    static void FollowPointer(EventUnit& icon);
    static void MovePendingStageTo(EventTimeline& timeline);
    static void MaybeShowInsertLineForIcon(EventUnit& icon, const EventTimeline& timeline);
    static void UpdatePendingStage();
    static void HighlightStageUnderPointer();
    static void Drop(EventUnit& icon);
    static void DropOnEmptySpace(EventUnit& icon);
    static void ClearMovingIcon();

    static inline EditorScoped<engine::Ref<EventUnit>> m_MovingIcon{};
    static inline EditorScoped<engine::Vector2> m_PanOffset{};
    static inline EditorScoped<bool> m_AllowedToPan{false};
    static inline std::vector<engine::SceneObject*> m_RaycastResults;
};
