/*
 * Sends a vehicle on from a stop checkpoint, as a unit of an event timeline. The vehicle and the
 * checkpoint are looked up by guid at each use, so the methods do nothing or return false if one
 * they need is gone. StartSimulation restarts the vehicle, while IsComplete looks at the pickup
 * and at the stage that follows.
 */
#include "sim/checkpoints/VehicleRestartPhase.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "level/SandboxItem.h"
#include "sim/checkpoints/Checkpoint.h"
#include "sim/checkpoints/Checkpoints.h"
#include "sim/checkpoints/VehicleRestartPhases.h"
#include "sim/events/EventStage.h"
#include "sim/events/EventTimeline.h"
#include "sim/events/EventTimelines.h"
#include "sim/events/EventUnit.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"

FIELDS_OF(VehicleRestartPhase, m_TimeDelaySeconds)

void VehicleRestartPhase::Created() {
    m_SandboxItem = Object().Get<SandboxItem>();
}

void VehicleRestartPhase::Destroyed() {
    std::erase(VehicleRestartPhases::m_Phases, this);
}

// Adds a new stage to the timeline that contains the vehicle itself, and puts this phase there.
// Nothing is added if the vehicle is in no stage.
void VehicleRestartPhase::AddToEventEdtior() {
    const Vehicle* vehicle = Vehicles::FindByGuid(m_VehicleGuid);
    const EventStage* start = vehicle ? EventTimelines::GetStageWithUnit(vehicle->Object()) : nullptr;
    if (!start) return;
    if (EventStage* stage = start->m_ParentTimeline->AddStage())
        stage->AddUnit(Object(), EventUnitType::VEHICLE_RESTART_PHASE);
}

void VehicleRestartPhase::RefreshEventUnitLabel() {
    EventUnit* unit = EventTimelines::GetUnitMatchingVehicleRestartPhase(*this);
    const Checkpoint* checkpoint = Checkpoints::FindCheckpointForVehicleRestartPhase(m_Guid);
    if (!unit || !checkpoint) return;
    unit->SetText(checkpoint->GetTextMeshString());
    // Text and icon turn black on the selected background and white otherwise, so they stand out
    // from it.
    unit->m_Text->m_Color = unit->m_Icon->m_Color =
        unit->m_BackgroundSelected->IsActive() ? engine::Color::Black() : engine::Color::White();
}

void VehicleRestartPhase::StartSimulation() {
    Vehicle* vehicle = Vehicles::FindByGuid(m_VehicleGuid);
    const Checkpoint* checkpoint = Checkpoints::FindCheckpointForVehicleRestartPhase(m_Guid);
    // A vehicle that has reached its victory flag isn't set in motion again.
    if (!vehicle || !checkpoint || vehicle->m_ReachedVictoryFlag) return;
    if (checkpoint->m_ReverseVehicleOnRestart) vehicle->PhysicsVehicleFlip();
    vehicle->SetPhysicsVehicleTargetSpeed(vehicle->m_TargetSpeed, true);
    vehicle->m_ReachedStopCheckpoint = false;
}

// Picking up the checkpoint isn't enough; the next stage must also have a restart that is due for
// the same vehicle. With phases for stops 1 and 2 in successive stages, the first is complete once
// stop 2 has been picked up too. A phase in the last stage completes only when the vehicle has
// arrived.
bool VehicleRestartPhase::IsComplete() const {
    const Vehicle* vehicle = Vehicles::FindByGuid(m_VehicleGuid);
    return vehicle && (vehicle->HasArrived() ||
                       (IsCheckpointPickedUpBy(*vehicle) && HasPendingRestartForVehicle(*vehicle)));
}

bool VehicleRestartPhase::IsCheckpointPickedUpBy(const Vehicle& vehicle) const {
    const Checkpoint* checkpoint = Checkpoints::FindCheckpointForVehicleRestartPhase(m_Guid);
    return checkpoint && vehicle.HasPickedUpCheckpoint(*checkpoint);
}

bool VehicleRestartPhase::HasPendingRestartForVehicle(const Vehicle& vehicle) const {
    const EventStage* stage = EventTimelines::GetStageWithUnit(Object());
    // Only the stage directly after this one is searched, so a restart further on doesn't count.
    const EventStage* next = stage ? stage->m_ParentTimeline->StageAfter(*stage) : nullptr;
    return next && std::ranges::any_of(next->m_Units, [&](const EventUnit* unit) {
               return EventUnitIsPendingRestartForVehicle(*unit, vehicle);
           });
}

bool VehicleRestartPhase::EventUnitIsPendingRestartForVehicle(const EventUnit& unit, const Vehicle& vehicle) {
    const VehicleRestartPhase* phase = unit.GetVehicleRestartPhase();
    // Units of other kinds have no phase and don't count, nor do restarts of other vehicles.
    return phase && phase->m_VehicleGuid == vehicle.m_Guid && phase->IsCheckpointPickedUpBy(vehicle);
}
