/*
 * Holds the level's timelines in m_Timelines and creates, searches, runs and saves them. The order
 * of the list matters: StartSimulation starts its front entry, which also takes over the stages of
 * a checkpoint timeline that is removed. Searches go from timelines through stages to units and
 * compare source objects. Saving reduces all this to guids in the same order. Deserialize looks
 * these guids up again, so the vehicles, phases and checkpoints must be loaded before it is
 * called.
 */
#include "sim/events/EventTimelines.h"

#include <algorithm>
#include <utility>

#include "engine/scene/SceneObject.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/Prefabs.h"
#include "sim/checkpoints/Checkpoint.h"
#include "sim/checkpoints/Checkpoints.h"
#include "sim/checkpoints/VehicleRestartPhase.h"
#include "sim/checkpoints/VehicleRestartPhases.h"
#include "sim/events/EventStage.h"
#include "sim/events/EventTimeline.h"
#include "sim/events/EventUnit.h"
#include "sim/hydraulics/HydraulicsPhase.h"
#include "sim/hydraulics/HydraulicsPhases.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "sim/vehicles/ZedAxisVehicle.h"
#include "sim/vehicles/ZedAxisVehicles.h"
#include "ui/GameUI.h"
#include "ui/sandbox/events/Panel_EventEditor.h"

using engine::SceneObject;

namespace {

SceneObject* RootCanvasOfEventEditor() {
    const GameUI* ui = GameUI::m_Instance;
    return ui && ui->m_EventEditor ? ui->m_EventEditor->m_RootCanvas.Get() : nullptr;
}

// A checkpoint's timeline begins one column after the stage of the checkpoint's vehicle.
int FirstColumnOf(const EventTimeline& timeline) {
    // If the vehicle is in the stage with index 2, the timeline begins at column 3. If the vehicle
    // can't be found, it begins at column 1.
    if (!timeline.m_Checkpoint) return 0;
    const Vehicle* vehicle = Vehicles::FindByGuid(timeline.m_Checkpoint->m_VehicleGuid);
    return 1 + (vehicle ? EventTimelines::GetIndexOfUnitSourceObject(vehicle->Object()) : 0);
}

// Sets the link in both directions. Without a guid, or if no checkpoint has it, the timeline stays
// unlinked.
void LinkToCheckpoint(EventTimeline& timeline, const std::string& checkpointGuid) {
    Checkpoint* checkpoint = checkpointGuid.empty() ? nullptr : Checkpoints::FindByGuid(checkpointGuid);
    if (!checkpoint) return;
    checkpoint->m_Timeline = &timeline;
    timeline.m_Checkpoint = checkpoint;
    timeline.SetCheckpointSprite();
}

}  // namespace

// Appends the new timeline, so the one created while the list is empty becomes the first. Returns
// null, with the list unchanged, if the prefab can't be copied.
EventTimeline* EventTimelines::CreateTimeline() {
    const SceneObject* prefab = Prefabs::Instance().m_EventTimeline;
    auto* timeline =
        prefab ? SceneObject::Copy(*prefab, RootCanvasOfEventEditor()).Get<EventTimeline>() : nullptr;
    if (!timeline) return nullptr;
    timeline->m_Header->SetText("");
    timeline->m_Icon->Object().SetActive(false);
    timeline->m_Outline->Object().SetActive(false);
    m_Timelines.emplace_back(timeline);
    return timeline;
}

void EventTimelines::DestroyCheckpointTimeline(Checkpoint& checkpoint) {
    // The checkpoint lets go of its timeline first, so calling this again for the same checkpoint
    // does nothing.
    EventTimeline* timeline = std::exchange(checkpoint.m_Timeline, nullptr);
    if (!timeline) return;
    // A damaged file can link a checkpoint to the first timeline, which has to stay as long as the level.
    // When the whole level is cleared, the list of timelines is already empty.
    if (!m_Timelines.empty() && timeline == m_Timelines.front()) {
        timeline->m_Checkpoint = nullptr;
        timeline->m_Icon->Object().SetActive(false);
        timeline->m_Outline->Object().SetActive(false);
        return;
    }
    // Stages are created as child objects of their timeline, so they have to move out before its
    // object is destroyed.
    timeline->MoveStagesToStartTimeline();
    timeline->DestroyManual();
    timeline->Object().Destroy();
    std::erase(m_Timelines, timeline);
}

// Only takes the stage off its timeline's list; its object isn't destroyed here. A stage belongs
// to one timeline, so the search ends at the first hit.
void EventTimelines::RemoveStage(EventStage& stage) {
    for (EventTimeline* timeline : m_Timelines)
        if (std::erase(timeline->m_Stages, &stage) > 0) return;
}

void EventTimelines::CullEmptyUnits() {
    for (const EventTimeline* timeline : m_Timelines)
        for (EventStage* stage : timeline->m_Stages) stage->CullEmptyUnits();
}

void EventTimelines::Clear() {
    // A timeline erases itself from m_Timelines when it is destroyed. The list is emptied
    // beforehand, so that this can't disturb the loop.
    for (EventTimeline* timeline : std::exchange(m_Timelines, {})) {
        if (!timeline) continue;
        timeline->Clear();
        timeline->DestroyManual();
        timeline->Object().Destroy();
    }
}

// The count runs on from one timeline to the next: after a timeline with two stages, the stages of
// the following one get 2, 3 and so on. It has to be repeated whenever stages are added, removed
// or moved.
void EventTimelines::SetAbsoluteIndexForAllStages() {
    int index = 0;
    for (const EventTimeline* timeline : m_Timelines) {
        for (EventStage* stage : timeline->m_Stages) {
            stage->m_AbsoluteStageIndex = index++;
            stage->UpdateLabel();
        }
    }
}

void EventTimelines::UpdateGameObjectReferences(const SceneObject& oldObject, SceneObject& newObject) {
    // Each pass of the loop below points one unit away from the old object, until the search finds
    // none. With the same object twice it would never end.
    if (&oldObject == &newObject) return;
    while (EventUnit* unit = GetUnitMatchingGameObject(oldObject)) {
        unit->m_SourceObject = &newObject;
        unit->SetSprite(newObject);
    }
}

EventUnit* EventTimelines::GetUnitMatchingGameObject(const SceneObject& object) {
    for (const EventTimeline* timeline : m_Timelines)
        for (const EventStage* stage : timeline->m_Stages)
            for (EventUnit* unit : stage->m_Units)
                if (unit->m_SourceObject == &object) return unit;
    return nullptr;
}

EventUnit* EventTimelines::GetUnitMatchingVehicleRestartPhase(const VehicleRestartPhase& phase) {
    return GetUnitMatchingGameObject(phase.Object());
}

EventStage* EventTimelines::GetStageWithUnit(const SceneObject& object) {
    const EventUnit* unit = GetUnitMatchingGameObject(object);
    return unit ? unit->m_ParentStage.Get() : nullptr;
}

// Gives 0 for an object in the first stage, but also for one that is in no stage at all.
int EventTimelines::GetIndexOfUnitSourceObject(const SceneObject& object) {
    const EventStage* stage = GetStageWithUnit(object);
    return stage ? stage->m_ParentTimeline->IndexOf(*stage) : 0;
}

std::string EventTimelines::GetStageLabelForUnit(const SceneObject& object) {
    const EventUnit* unit = GetUnitMatchingGameObject(object);
    const int labelled = unit ? unit->m_ParentStage->GetNumUnitsWithLabel() : 0;
    if (labelled == 0) return "";
    // The unit can't be null here, as the count would then be 0.
    const EventStage& stage = *unit->m_ParentStage;
    const auto index = std::find(stage.m_Units.begin(), stage.m_Units.end(), unit) - stage.m_Units.begin();
    // The number is only needed to tell several units apart. The third unit of a stage with the
    // header "B" gets "B3", while a single labelled unit just gets "B".
    return stage.m_Header->Text() + (labelled > 1 ? std::to_string(index + 1) : "");
}

bool EventTimelines::ContainsHydraulicsPhase() {
    return std::ranges::any_of(
        m_Timelines, [](const EventTimeline* timeline) { return timeline->ContainsHydraulicPhase(); });
}

// Timelines lie below each other, so the widest one decides the columns, while the rows add up.
// Stages of 2, 1 and 4 units need 3 columns and 4 rows. If a second timeline begins at column 2
// and has two stages of one unit each, the total becomes 4 columns and 5 rows.
engine::Vector2 EventTimelines::GetTotalUnitDimensions() {
    int columns = 0;
    size_t rows = 0;
    for (const EventTimeline* timeline : m_Timelines) {
        columns = std::max(columns, FirstColumnOf(*timeline) + static_cast<int>(timeline->m_Stages.size()));
        // A timeline without units still takes up one row.
        size_t tallest = 1;
        for (const EventStage* stage : timeline->m_Stages) tallest = std::max(tallest, stage->m_Units.size());
        rows += tallest;
    }
    return {static_cast<float>(columns), static_cast<float>(rows)};
}

void EventTimelines::StartSimulation() {
    if (!m_Timelines.empty()) m_Timelines.front()->StartSimulation();
}

void EventTimelines::FixedUpdate_Manual() {
    // Timelines that haven't started, or are complete, return at once.
    for (EventTimeline* timeline : m_Timelines) timeline->FixedUpdate_Manual();
}

void EventTimelines::Restore() {
    for (EventTimeline* timeline : m_Timelines) timeline->Restore();
}

std::vector<EventTimelineProxy> EventTimelines::Serialize() {
    std::vector<EventTimelineProxy> proxies;
    for (const EventTimeline* timeline : m_Timelines) {
        EventTimelineProxy& proxy = proxies.emplace_back();
        if (timeline->m_Checkpoint) proxy.m_CheckpointGuid = timeline->m_Checkpoint->m_Guid;
        for (const EventStage* stage : timeline->m_Stages) {
            std::vector<EventUnitProxy>& units = proxy.m_Stages.emplace_back().m_Units;
            // Only the guid is stored, not the type; MaybeAddUnit finds the type again when
            // loading.
            for (const EventUnit* unit : stage->m_Units) units.push_back({unit->GetSourceGuid()});
        }
    }
    return proxies;
}

void EventTimelines::Deserialize(const std::vector<EventTimelineProxy>& proxies) {
    Clear();
    // Other code uses the front of the list as the timeline that starts with the run, so an empty
    // record still gets one.
    if (proxies.empty()) CreateTimeline();
    for (const EventTimelineProxy& proxy : proxies) {
        EventTimeline* timeline = CreateTimeline();
        if (!timeline) return;
        LinkToCheckpoint(*timeline, proxy.m_CheckpointGuid);
        for (const EventStageProxy& stageProxy : proxy.m_Stages)
            if (EventStage* stage = timeline->AddStage())
                for (const EventUnitProxy& unit : stageProxy.m_Units) MaybeAddUnit(*stage, unit);
    }
    // Only now are all stages in place, so that they can be counted across timelines.
    SetAbsoluteIndexForAllStages();
}

void EventTimelines::MaybeAddUnit(EventStage& stage, const EventUnitProxy& proxy) {
    if (proxy.m_Guid.empty()) return;
    // The list in which the guid turns up decides the type of the unit. All four are searched,
    // which relies on a guid being used by one object only. A guid that is in none of them adds
    // nothing.
    const auto add = [&](engine::Component* source, EventUnitType type) {
        if (source) stage.AddUnit(source->Object(), type);
    };
    add(Vehicles::FindByGuid(proxy.m_Guid), EventUnitType::VEHICLE);
    add(HydraulicsPhases::FindByGuid(proxy.m_Guid), EventUnitType::HYDRAULICS_PHASE);
    add(VehicleRestartPhases::FindByGuid(proxy.m_Guid), EventUnitType::VEHICLE_RESTART_PHASE);
    add(ZedAxisVehicles::FindByGuid(proxy.m_Guid), EventUnitType::ZED_AXIS_VEHICLE);
}
