// The parts of EventTimelines, EventTimeline, EventStage and EventUnit that display them in the event editor.
// Nothing here influences a run.
#include <algorithm>

#include "engine/core/Log.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Element.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/Prefabs.h"
#include "foundation/utils/Utils.h"
#include "level/SandboxItem.h"
#include "level/SandboxItemLabel.h"
#include "records/sim/EventUnitType.h"
#include "sim/checkpoints/Checkpoint.h"
#include "sim/checkpoints/Checkpoints.h"
#include "sim/events/EventStage.h"
#include "sim/events/EventTimeline.h"
#include "sim/events/EventTimelines.h"
#include "sim/events/EventUnit.h"
#include "sim/vehicles/Vehicle.h"
#include "ui/GameUI.h"
#include "ui/sandbox/events/EventEditor.h"
#include "ui/sandbox/events/Panel_EventEditor.h"

namespace {

// An inactive checkpoint belongs to a copied timeline (see CopyCheckpoint). It isn't in its vehicle's list,
// from which labels are made, so it keeps the label of the original.
std::string LabelOf(const Checkpoint& checkpoint) {
    return checkpoint.Object().IsActive() ? checkpoint.GetTextMeshString()
                                          : checkpoint.m_SandboxItem->m_Label->m_Text->Text();
}

}  // namespace

void EventTimelines::UpdateManual() {
    // Units go first, so that stages left without any are already empty when the timelines cull
    // theirs. The indices come last, when the culled stages no longer take up a number.
    CullEmptyUnits();
    for (EventTimeline* timeline : m_Timelines) timeline->UpdateManual();
    SetAbsoluteIndexForAllStages();
}

// Timelines that no checkpoint starts get no divider. Repeated calls are fine, as AddDivider keeps
// an existing one.
void EventTimelines::UpdateDividers(engine::SceneObject& parent) {
    for (const EventTimeline* timeline : m_Timelines)
        for (EventTimeline* child : timeline->GetChildTimelines()) child->AddDivider(parent);
}

// Follows each unit to its vehicle, and the vehicle to those of its checkpoints that trigger a
// timeline. The result is in the order of stages, units and checkpoints. A vehicle that has
// several units here contributes its timelines several times.
std::vector<EventTimeline*> EventTimeline::GetChildTimelines() const {
    std::vector<EventTimeline*> children;
    for (const EventStage* stage : m_Stages)
        for (const EventUnit* unit : stage->m_Units)
            if (const Vehicle* vehicle = unit->GetVehicle())
                for (const Checkpoint* checkpoint : vehicle->m_Checkpoints)
                    if (checkpoint && checkpoint->m_TriggerTimeline && checkpoint->m_Timeline)
                        children.push_back(checkpoint->m_Timeline);
    return children;
}

void EventTimeline::ListWithDescendants(std::vector<EventTimeline*>& list) {
    // Drops the duplicates from GetChildTimelines and ends cycles. If A leads to B and B back to
    // A, the list is A, B; without this check the recursion wouldn't end.
    if (std::ranges::find(list, this) != list.end()) return;
    list.push_back(this);
    for (EventTimeline* child : GetChildTimelines()) child->ListWithDescendants(list);
}

float EventTimeline::GetExtraHeight(float iconHeight) const {
    // Starts at 1, so that a timeline without units gives 0. With 0 the unsigned subtraction below
    // would wrap around to a huge number.
    size_t units = 1;
    for (const EventStage* stage : m_Stages) units = std::max(units, stage->m_Units.size());
    // Icons are stacked around the middle of a stage, so half of the additional height falls on
    // each side. Three units with icons of 40 give 40 * 2 * 0.5 = 40.
    return iconHeight * static_cast<float>(units - 1) * 0.5f;
}

void EventTimeline::UpdateManual() {
    // Culling comes before the stages are updated, since each one takes its position from its
    // place in m_Stages.
    CullEmptyStages(EventEditor::m_PendingStage);
    UpdateUI();
    for (EventStage* stage : m_Stages) stage->UpdateManual();
}

void EventTimeline::UpdateUI() {
    const bool isHighlighted = m_Checkpoint && EventEditor::SelectedUnitIsVehicleWithCheckpoint(m_Checkpoint);
    // Worked out anew on each update from the current selection, so nobody has to reset the colour
    // when the selection changes.
    m_Outline->m_Color = isHighlighted ? m_OutlineHightlightColor : m_OutlineColor;
    m_Header->SetText(m_Checkpoint ? LabelOf(*m_Checkpoint) : "");
}

void EventTimeline::SetCheckpointSprite() {
    // The timeline has no checkpoint, so icon and outline stay as they are.
    if (!m_Checkpoint) return;
    m_Icon->Object().SetActive(true);
    m_Outline->Object().SetActive(true);
    m_Icon->m_Color = m_Checkpoint->m_Color;
    // Without the game's UI the icon still gets its colour, but keeps its picture and scale.
    if (!GameUI::m_Instance) return;

    const Panel_EventEditor& editor = *GameUI::m_Instance->m_EventEditor;
    const auto show = [this](const auto& sprite, float scale) {
        m_Icon->m_Picture = sprite;
        m_Icon->GetTransform().SetLocalScale({scale, scale, 1.0f});
    };
    switch (m_Checkpoint->GetCheckpointType()) {
        case CheckpointType::Star:
            return show(editor.m_StarFilled, editor.m_StarFilledScale);
        case CheckpointType::Stop:
            return show(editor.m_StopSprite, editor.m_StopSpriteScale);
        case CheckpointType::Reverse:
            return show(editor.m_ReverseSprite, editor.m_ReverseSpriteScale);
    }
}

void EventTimeline::AddDivider(engine::SceneObject& parent) {
    // A timeline has at most one divider; a later call with another parent doesn't move it.
    if (m_Divider) return;
    m_Divider = &engine::SceneObject::Copy(*Prefabs::Instance().m_TimelineDivider, &parent);
    m_DividerRectTransform = m_Divider->Get<engine::Element>();
}

void EventTimeline::CopyFrom(const EventTimeline& source) {
    // Runs before anything is read from the source, so the source has to be a different timeline.
    Clear();
    const Checkpoint* original = source.m_Checkpoint;
    // The copy needs a checkpoint of its own just where the original's checkpoint really starts a
    // timeline.
    if (original && original->m_Timeline && original->m_TriggerTimeline) CopyCheckpoint(*original);
    for (const EventStage* sourceStage : source.m_Stages) {
        EventStage& stage = *AddStage();
        stage.m_Header->SetText(sourceStage->m_Header->Text());
        for (const EventUnit* sourceUnit : sourceStage->m_Units) {
            if (!sourceUnit || !sourceUnit->m_SourceObject) continue;
            // The new unit refers to the same source object as the old one; vehicles and phases
            // aren't duplicated.
            EventUnit& unit = *stage.AddUnit(*sourceUnit->m_SourceObject, sourceUnit->m_Type);
            if (unit.m_Type == EventUnitType::VEHICLE_RESTART_PHASE) unit.SetText(sourceUnit->m_Text->Text());
        }
    }
}

// Creates a checkpoint that only gives a copied timeline its icon and label. It is inactive, so that vehicles
// can't touch it and it isn't saved.
void EventTimeline::CopyCheckpoint(const Checkpoint& original) {
    // The star template serves for all types. What tells a stop or reverse checkpoint apart is
    // copied below, before SetCheckpointSprite asks for the type. The new id keeps lookups by guid
    // from mixing up copy and original.
    m_Checkpoint = Checkpoints::CreateCheckpoint(Prefabs::Instance().m_CheckpointStar, original.m_Color, {},
                                                 {}, Utils::GenerateUniqueId());
    if (!m_Checkpoint) return;
    m_Checkpoint->m_Timeline = this;
    m_Checkpoint->m_TriggerTimeline = true;
    m_Checkpoint->m_StopVehicle = original.m_StopVehicle;
    m_Checkpoint->m_ReverseVehicleOnRestart = original.m_ReverseVehicleOnRestart;
    m_Checkpoint->m_VehicleGuid = original.m_VehicleGuid;
    m_Checkpoint->Object().SetActive(false);
    // LabelOf reads this text back for as long as the checkpoint is inactive.
    m_Checkpoint->m_SandboxItem->m_Label->m_Text->SetText(original.GetTextMeshString());
    // Has to come last, because it reads the colour and type from the finished m_Checkpoint.
    SetCheckpointSprite();
}

void EventStage::UpdateManual() {
    // Also ends a highlight: a colour set by HightlightOn lasts until the next update.
    m_Outline->m_Color = m_ParentTimeline->m_OutlineColor;
    Reposition();
    UpdateLabel();
    UpdateIcons();
}

void EventStage::Reposition() {
    const int index = m_ParentTimeline->IndexOf(*this);
    // A stage that its timeline doesn't list has no place to go, so it is reported and stays where
    // it is.
    if (index < 0)
        return engine::LogWarning("Could not find stage " + Object().name + " in parent timeline " +
                                  m_ParentTimeline->Object().name);
    if (!GameUI::m_Instance) return;
    const float spacing = GameUI::m_Instance->m_EventEditor->m_StageSpacingX;
    // The + 1 leaves one spacing free at the start of the timeline. With a spacing of 50 the stage
    // at index 1 is placed at 100 + HalfWidth.
    m_RectTransform->SetPosition({spacing * static_cast<float>(index + 1) + HalfWidth, 0.0f});
}

float EventStage::GetMiddleX() const {
    // The stage's position is relative to its timeline, so the two are added.
    return m_ParentTimeline->m_RectTransform->Position().x + m_RectTransform->Position().x;
}

void EventStage::UpdateIcons() {
    ResizeIcons();
    for (EventUnit* unit : m_Units) {
        // Insert lines are hidden on each update, so code that wants to show one has to do it
        // after this.
        unit->m_InsertLine->SetActive(false);
        unit->SetInsertLineColor(m_ParentTimeline->m_OutlineColor);
    }
}

void EventStage::ResizeIcons() {
    m_ResizeIconsList.clear();
    // Counts the active children of the icon parent and not m_Units, so a hidden icon leaves no
    // gap in the stack.
    for (const engine::SceneObject* icon : m_IconsParent->Children())
        if (icon->IsActive()) m_ResizeIconsList.push_back(icon->Get<engine::Element>());
    const auto side = static_cast<float>(m_SingleIconHeight);
    // An empty stage keeps the size of one icon. With a height of 40, no icon gives 40 and three
    // give 120.
    m_RectTransform->SetSize({side, std::max(side, side * static_cast<float>(m_ResizeIconsList.size()))});
    RepositionIcons(m_ResizeIconsList);
}

// Stacks the icons around the middle of the stage, the first one on top.
void EventStage::RepositionIcons(const std::vector<engine::Element*>& icons) {
    // Three icons of 40 start at 40 * 2 / 2 = 40 and go to 40, 0 and -40; two go to 20 and -20.
    // The division is in whole numbers, so an odd height with an even count sits half a unit off.
    int y = m_SingleIconHeight * (static_cast<int>(icons.size()) - 1) / 2;
    for (engine::Element* icon : icons) {
        icon->SetPosition({icon->Position().x, static_cast<float>(y)});
        y -= m_SingleIconHeight;
    }
}

void EventStage::HightlightOn(engine::Color color) {
    m_Outline->m_Color = color;
}

void EventStage::HightlightOff(engine::Color color) {
    m_Outline->m_Color = color;
}

void EventUnit::Select() {
    // A selected unit shows one background, not both.
    UnHover();
    m_BackgroundSelected->SetActive(true);
}

void EventUnit::DeSelect() {
    m_BackgroundSelected->SetActive(false);
}

void EventUnit::Hover() {
    m_BackgroundHover->SetActive(true);
}

void EventUnit::UnHover() {
    m_BackgroundHover->SetActive(false);
}

void EventUnit::SetInsertLineColor(engine::Color color) {
    m_InsertLineTop->m_Color = m_InsertLineBottom->m_Color = color;
}
