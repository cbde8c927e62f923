/*
 * Holds the units of one stage, and passes the steps of a run on to them. Units enter through
 * AddUnit or MoveUnit, which both use AttachUnit, so that the list, the unit's parent stage and
 * its place in the scene tree agree. In a run the stage is idle until StartSimulation; after that
 * FixedUpdate_Manual drives the units, IsComplete and GetHungVehicle ask them for their state, and
 * Restore takes the stage back to idle.
 */
#include "sim/events/EventStage.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/ui/Element.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/Prefabs.h"
#include "foundation/utils/UtilsNumbers.h"
#include "sim/events/EventTimeline.h"
#include "sim/events/EventUnit.h"
#include "ui/sandbox/events/EventEditor.h"

using engine::SceneObject;

FIELDS_OF(EventStage, m_Header, m_Outline, m_IconsParent, m_SingleIconHeight, m_RectTransform)

namespace {

void AttachUnit(EventStage& stage, EventUnit& unit) {
    stage.m_Units.emplace_back(&unit);
    unit.m_ParentStage = &stage;
    unit.Object().SetParent(stage.m_IconsParent, SceneObject::KeepPose::InParent);
    // Clears the offset within the old parent; the height in the stack is set later by
    // RepositionIcons.
    if (auto* element = unit.Object().Get<engine::Element>()) element->SetPosition({});
}

}  // namespace

void EventStage::Destroyed() {
    // The timeline holds a plain pointer, which would dangle otherwise. A stage that was never
    // assigned to a timeline has nothing to clear.
    if (m_ParentTimeline) std::erase(m_ParentTimeline->m_Stages, this);
}

EventUnit* EventStage::CreateUnit() {
    const SceneObject* prefab = Prefabs::Instance().m_EventIcon;
    EventUnit* unit = prefab ? SceneObject::Copy(*prefab, m_IconsParent).Get<EventUnit>() : nullptr;
    // The unit isn't in m_Units yet; AddUnit attaches it.
    if (unit) unit->m_ParentStage = this;
    return unit;
}

EventUnit* EventStage::AddUnit(SceneObject& source, EventUnitType type) {
    EventUnit* unit = CreateUnit();
    if (!unit) return nullptr;
    unit->Object().name = "Unit " + std::to_string(m_Units.size());
    unit->m_SourceObject = &source;
    unit->m_Type = type;
    AttachUnit(*this, *unit);
    // Comes after the source and type are set and the unit is attached, so the unit is complete by
    // then.
    unit->SetSprite(source);
    return unit;
}

void EventStage::DestroyUnit(EventUnit& unit) {
    // A unit that isn't in this stage is left alone, so a call on the wrong stage destroys
    // nothing.
    if (std::erase(m_Units, &unit) > 0) unit.Object().Destroy();
}

void EventStage::MoveUnit(EventUnit& unit, EventStage& destination) {
    // Erasing first means that a move within the same stage puts the unit at the end instead of
    // listing it twice.
    std::erase(m_Units, &unit);
    AttachUnit(destination, unit);
}

void EventStage::CullEmptyUnits() {
    // Takes units off the list but doesn't destroy their objects, unlike DestroyUnit and Clear.
    std::erase_if(m_Units, [](const EventUnit* unit) { return !unit || unit->IsEmpty(); });
}

void EventStage::Clear() {
    for (EventUnit* unit : m_Units) unit->Object().Destroy();
    m_Units.clear();
}

void EventStage::AssignParentTimeline(EventTimeline& timeline) {
    Object().SetParent(&timeline.Object(), SceneObject::KeepPose::InParent);
    m_ParentTimeline = &timeline;
}

int EventStage::GetNumUnitsWithLabel() const {
    return static_cast<int>(std::ranges::count_if(
        m_Units, [](const EventUnit* unit) { return unit->GetVehicle() || unit->GetZedAxisVehicle(); }));
}

bool EventStage::ContainsHydraulicsPhase() const {
    return std::ranges::any_of(m_Units,
                               [](const EventUnit* unit) { return unit->GetHydraulicsPhase() != nullptr; });
}

void EventStage::UpdateLabel() {
    m_Header->SetText(GetStageLabel());
    m_Header->m_Color = engine::Color::White();
}

std::string EventStage::GetStageLabel() const {
    return EventEditor::m_PendingStage == this ? "" : FormatStageLabel(m_AbsoluteStageIndex);
}

std::string EventStage::FormatStageLabel(int index) {
    constexpr int LabelCount = 26 + 26 * 26;  // A to Z, then AA to ZZ
    // Index 0 gives A, 25 gives Z, 26 gives AA and 701 gives ZZ. From 702 on a stage has no label.
    return index < LabelCount ? Utils::IntToLetters(index + 1) : "";
}

void EventStage::StartSimulation() {
    m_Started = true;
    m_SkipHungCheck = false;
}

void EventStage::FixedUpdate_Manual() {
    if (!m_Started) return;
    for (EventUnit* unit : m_Units) unit->FixedUpdate_Manual();
}

bool EventStage::IsComplete() const {
    // A stage without units is complete at once, so it can't hold up a run.
    return std::ranges::all_of(m_Units, [](const EventUnit* unit) { return unit->IsComplete(); });
}

Vehicle* EventStage::GetHungVehicle() const {
    for (const EventUnit* unit : m_Units)
        if (Vehicle* vehicle = unit->GetHungVehicle()) return vehicle;
    return nullptr;
}

void EventStage::Restore() {
    // Stops FixedUpdate_Manual for this stage; m_SkipHungCheck is reset by the next
    // StartSimulation instead.
    m_Started = false;
    for (EventUnit* unit : m_Units) unit->Restore();
}
