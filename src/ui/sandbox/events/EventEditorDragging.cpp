// The part of EventEditor that drags icons from one stage to another.
#include <optional>
#include <utility>

#include "engine/math/Numbers.h"
#include "engine/platform/Input.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Element.h"
#include "engine/ui/Image.h"
#include "foundation/utils/UtilsScene.h"
#include "input/GameInput.h"
#include "input/PointerEvents.h"
#include "level/SandboxItem.h"
#include "level/SandboxItems.h"
#include "level/editor/SandboxUndo.h"
#include "sim/events/EventStage.h"
#include "sim/events/EventTimeline.h"
#include "sim/events/EventUnit.h"
#include "ui/GameUI.h"
#include "ui/sandbox/events/EventEditor.h"
#include "ui/sandbox/events/Panel_EventEditor.h"

namespace {

engine::Element& ElementOfIcon(const EventUnit& icon) {
    return *icon.Object().Get<engine::Element>();
}

void SetIconTakesHits(const EventUnit& icon, bool takesHits) {
    icon.m_IconEvents->Object().Get<engine::Image>()->m_TakesHits = takesHits;
}

void SetIconParent(const EventUnit& icon, engine::SceneObject& parent) {
    // The scale is reset even if the parent stays the same, so that only the parent's scale
    // decides the icon's size: inside the editor's canvas that includes the zoom.
    if (icon.Object().Parent() != &parent)
        icon.Object().SetParent(&parent, engine::SceneObject::KeepPose::InParent);
    icon.GetTransform().SetLocalScale({1.0f, 1.0f, 1.0f});
}

bool CanPlaceIcon(const EventUnit& icon, const EventStage& stage) {
    return EventEditor::CanPlaceUnitOnTimeline(&icon, stage.m_ParentTimeline) &&
           EventEditor::CanPlaceUnitOnStage(&icon, &stage);
}

void MoveIconToStage(EventUnit& icon, EventStage* stage) {
    // A null stage, the icon's own stage and a refused stage all leave the icon where it is.
    // Callers rely on this and don't check first; FinalizeDrag compares m_ParentStage to find out
    // whether the icon moved.
    if (!stage || icon.m_ParentStage == stage || !CanPlaceIcon(icon, *stage)) return;
    icon.m_ParentStage->MoveUnit(icon, *stage);
}

// Where to insert a new stage for the dragged icon: between two stages if the icon overlaps both, or at the
// start of the timeline. Returns nullopt if the icon is at neither place.
std::optional<int> FindInsertIndex(const EventUnit& icon, const EventTimeline& timeline) {
    int overlaps = 0, last = 0;
    // For stages 0, 1 and 2 and an icon over 1 and 2, last ends as 2, and a stage inserted at
    // index 2 comes between them.
    for (int i = 0; i < std::ssize(timeline.m_Stages); i++) {
        const EventStage* stage = timeline.m_Stages[static_cast<size_t>(i)];
        // The pending stage isn't counted as a neighbour, but it still takes up an index, so the
        // result fits m_Stages as it is.
        if (stage == EventEditor::m_PendingStage) continue;
        if (!Utils::RectOverlaps(*stage->m_RectTransform, *icon.m_RectTransform)) continue;
        overlaps++;
        last = i;
    }
    if (overlaps == 2) return last;
    // One overlap isn't enough, because it could be at either side of any stage. The icon must
    // also touch the outline of the timeline. Three or more overlaps give no index.
    if (overlaps == 1 && Utils::RectOverlaps(*timeline.m_OutlineRectTransform, *icon.m_RectTransform))
        return 0;
    return std::nullopt;
}

}  // namespace

void EventEditor::StartMovingIcon(EventUnit& icon, engine::Vector2 offsetFromPointer) {
    m_MovingIcon = &icon;
    icon.m_OffsetFromPointer = {offsetFromPointer, 0.0f};
    // IconMovedFromStartPos measures from this position to tell a click from a drag, so it must be
    // stored before the icon first follows the pointer.
    icon.m_StartMovementPos = ScreenPositionOf(icon);
    ElementOfIcon(icon).m_IsOnTop = true;
}

// The icon is moved out of the event editor, which may be collapsed. It also ignores the pointer, so that it
// doesn't cover the level.
void EventEditor::StartMovingIconOfNewObject() {
    const SandboxItem* item = SandboxItems::m_NewUnPlacedItem;
    if (!item && !engine::Input::IsMouseHeld(0)) {  // pressed and released within one frame
        m_PendingStage = nullptr;
        return;
    }
    // UpdatePendingStage calls this only if the pending stage exists and has a unit, so front() is
    // valid here.
    EventUnit& icon = *m_PendingStage->m_Units.front();
    StartMovingIcon(icon, item ? item->m_OffsetFromPointer.XY() : engine::Vector2());
    SetIconParent(icon, GameUI::m_Instance->Object());
    SetIconTakesHits(icon, false);
    // The icon is placed under the pointer at once, after the change of parent, rather than
    // staying at its old place until the next update.
    FollowPointer(icon);
}

// A move of one pixel still counts as a click, with parts of pixels rounded down, so from -1 to almost 2.
// Compares hundredths, because converting the positions adds rounding errors.
bool EventEditor::IconMovedFromStartPos(const EventUnit& icon) {
    if (engine::Input::IsFinger()) return engine::Input::HasExceededTapRadius();
    // An offset of 1.99 pixels becomes 199 and is still a click, while 2 pixels become 200 and
    // count as a move. To the other side, -1 pixel is a click and -1.01 is a move. One axis is
    // enough.
    const engine::Vector2 offset = (ScreenPositionOf(icon) - icon.m_StartMovementPos) * 100.0f;
    const auto isFar = [](int hundredths) { return hundredths < -100 || hundredths >= 200; };
    return isFar(engine::RoundToInt(offset.x)) || isFar(engine::RoundToInt(offset.y));
}

void EventEditor::FollowPointer(EventUnit& icon) {
    const engine::Vector2 pointer = GameInput::GetMousePosition();
    // The icon moves first, because the checks below use its new position. Until it has moved far
    // enough, it stays selected and no pending stage is created.
    MoveOnScreen(icon, pointer + icon.m_OffsetFromPointer.XY());
    EventTimeline* timeline = Panel().GetClosestTimelineToPointer(pointer);
    if (!timeline || !IconMovedFromStartPos(icon)) return;
    // The selection is already cleared when DeSelect runs.
    if (m_SelectedUnit == &icon) std::exchange(m_SelectedUnit, nullptr)->DeSelect();
    icon.UnHover();
    MovePendingStageTo(*timeline);
    MaybeShowInsertLineForIcon(icon, *timeline);
}

void EventEditor::MovePendingStageTo(EventTimeline& timeline) {
    if (m_PendingStage && m_PendingStage->m_ParentTimeline == &timeline) return;
    if (m_PendingStage) {
        // The stage must leave the old list before AssignParentTimeline, since m_ParentTimeline is
        // what leads to that list. Units in the stage move along with it.
        std::erase(m_PendingStage->m_ParentTimeline->m_Stages, m_PendingStage);
        timeline.m_Stages.push_back(m_PendingStage);
        m_PendingStage->AssignParentTimeline(timeline);
    } else {
        m_PendingStage = timeline.AddStage();
    }
    if (m_PendingStage) m_PendingStage->UpdateManual();
}

void EventEditor::MaybeShowInsertLineForIcon(EventUnit& icon, const EventTimeline& timeline) {
    // Over a stage no line is shown, because Drop prefers the stage under the pointer to an
    // insertion.
    if (GetStageUnderPointer() || !FindInsertIndex(icon, timeline)) return;
    // The line is also shown, in the error colour, if the timeline refuses the icon.
    // DropOnEmptySpace takes an active line as a request to insert, so such an icon stays in its
    // stage instead of going to the pending one.
    icon.m_InsertLine->SetActive(true);
    icon.SetInsertLineColor(CanPlaceUnitOnTimeline(&icon, &timeline) ? timeline.m_OutlineColor
                                                                     : timeline.m_OutlineErrorColor);
}

void EventEditor::UpdatePendingStage() {
    if (!m_PendingStage) return;
    const EventTimeline& timeline = *m_PendingStage->m_ParentTimeline;
    const bool isError = m_MovingIcon && !CanPlaceUnitOnTimeline(m_MovingIcon, &timeline);
    m_PendingStage->HightlightOn(isError ? timeline.m_OutlineErrorColor : timeline.m_OutlineDisabledColor);
    if (isError) timeline.m_Outline->m_Color = timeline.m_OutlineErrorColor;
    // A unit in the pending stage while no icon is moving belongs to a new object, so its drag
    // starts here. This comes last, because it can clear m_PendingStage or move it to another
    // timeline.
    if (!m_MovingIcon && !m_PendingStage->IsEmpty()) StartMovingIconOfNewObject();
}

void EventEditor::HighlightStageUnderPointer() {
    if (!m_MovingIcon && !SandboxItems::m_NewUnPlacedItem) return;
    EventStage* stage = GetStageUnderPointer();
    if (!stage) return;
    const EventTimeline& timeline = *stage->m_ParentTimeline;
    // A new object that has no moving icon yet can't be checked, so its stage gets the normal
    // highlight.
    const bool isError = m_MovingIcon && !CanPlaceIcon(*m_MovingIcon, *stage);
    stage->HightlightOn(isError ? timeline.m_OutlineErrorColor : timeline.m_OutlineHightlightColor);
}

void EventEditor::CancelDrag() {
    m_AllowedToPan = false;
    if (!m_MovingIcon) return;
    // Without a call of Drop, m_ParentStage is unchanged, so the icon returns to the stage it came
    // from.
    ClearMovingIcon();
    Panel().UpdateManual();
}

bool EventEditor::FinalizeDrag() {
    if (!m_MovingIcon) return false;
    const EventUnit& icon = *m_MovingIcon;
    const EventStage* before = icon.m_ParentStage;
    if (IconMovedFromStartPos(icon)) Drop(*m_MovingIcon);
    // Compared before UpdateManual, which may remove the old stage if the icon was its last unit.
    const bool hasMoved = icon.m_ParentStage.Get() != before;
    ClearMovingIcon();
    Panel().UpdateManual();                                       // removes stages that are empty now
    if (hasMoved) SandboxUndo::RefreshEditInfoForSelectedItem();  // labels of checkpoints depend on the stage
    return hasMoved;
}

void EventEditor::Drop(EventUnit& icon) {
    EventStage* stage = GetStageUnderPointer();
    stage ? MoveIconToStage(icon, stage) : DropOnEmptySpace(icon);
}

void EventEditor::DropOnEmptySpace(EventUnit& icon) {
    // Without a line the icon goes to the pending stage at the end of the timeline. If there is
    // none, nothing moves.
    if (!icon.m_InsertLine->IsActive()) return MoveIconToStage(icon, m_PendingStage);
    EventTimeline* timeline = Panel().GetClosestTimelineToPointer(GameInput::GetMousePosition());
    // Checked before InsertStage, so that a refused icon doesn't leave a new empty stage behind.
    if (!CanPlaceUnitOnTimeline(&icon, timeline)) return;
    if (const std::optional<int> index = FindInsertIndex(icon, *timeline))
        MoveIconToStage(icon, timeline->InsertStage(*index));
}

// An empty pending stage isn't destroyed here: Panel_EventEditor::UpdateManual removes all empty stages.
void EventEditor::ClearMovingIcon() {
    const EventUnit& icon = *std::exchange(m_MovingIcon, nullptr);
    m_PendingStage = nullptr;
    // After a successful drop m_ParentStage is already the new stage, otherwise still the old one.
    // The same steps therefore finish a move and undo a failed or cancelled one.
    SetIconParent(icon, *icon.m_ParentStage->m_IconsParent);
    ElementOfIcon(icon).SetPosition({});
    ElementOfIcon(icon).m_IsOnTop = false;
    SetIconTakesHits(icon, true);
    icon.m_InsertLine->SetActive(false);
}
