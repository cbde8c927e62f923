#pragma once

#include <vector>

#include "engine/math/Vector2.h"
#include "engine/scene/Ref.h"
#include "foundation/Lives.h"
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

// Handles the pointer in the event editor: selects icons, drags them to other stages, and pans the view. Each
// drag that changes the order of the icons is an undo step.
class EventEditor {
  public:
    static constexpr float DEFAULT_SCREEN_HEIGHT_NORMALIZED = 0.3f;
    static constexpr float MAX_SCREEN_HEIGHT_NORMALIZED = 0.75f;

    // An empty stage at the end of the nearest timeline while an icon is dragged. The icon ends there if it
    // isn't dropped on another stage.
    static inline OfEditorVisit<engine::Ref<EventStage>> m_PendingStage{};
    static inline OfLevel<engine::Ref<EventUnit>> m_SelectedUnit{};

    static void Init();
    static void Clear();
    static void ExitSandbox();
    static void UpdateManual();

    // For a vehicle that is being dragged out of a tray: creates its icon, which follows the pointer until
    // the release.
    static void CreatePendingStage(engine::SceneObject& source, EventUnitType type);
    static void DestroyPendingStage();
    static void RemoveUnit(engine::SceneObject& source);
    static void TakeBackDrag();
    // Ends the drag of an icon, if there is one. Returns true if the icon is in another stage now.
    static bool EndDrag();

    static void SelectIcon(EventUnit* unit);
    static void SelectIconMatchingGameObject(const engine::SceneObject& source);
    static bool SelectedUnitIsVehicleWithCheckpoint(const Checkpoint* checkpoint);

    // A vehicle can't be on a timeline that its own checkpoint starts, and a stage can hold only one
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
    static void ForgetDestroyed();
    static void Pan();
    static void OnPress();
    static void OnRelease();
    static void SelectIconAndItsObject(EventUnit& unit);
    static void DeSelectIconOfUnselectedObject();
    static const std::vector<engine::SceneObject*>& HitsAtPointer();
    static EventUnit* GetIconUnderPointer();
    static EventStage* GetStageUnderPointer();

    // The functions for dragging icons are in EventEditorDragging.cpp.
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

    static inline OfEditorVisit<engine::Ref<EventUnit>> m_MovingIcon{};
    static inline OfEditorVisit<engine::Vector2> m_PanOffset{};
    static inline OfEditorVisit<bool> m_AllowedToPan{false};
    static inline std::vector<engine::SceneObject*> m_RaycastResults;
};
