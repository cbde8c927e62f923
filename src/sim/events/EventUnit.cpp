/*
 * Starts one source object after its delay and reports whether it has finished or hangs. Which
 * class the source has follows from m_Type together with the component on m_SourceObject, and the
 * typed getters put both to the test. WithSource builds on them for what the four classes have in
 * common, while IsComplete asks each class in its own way. Restore resets the clock and the
 * started flag for another run.
 */
#include "sim/events/EventUnit.h"

#include "engine/content/FieldValues.h"
#include "engine/core/Time.h"
#include "engine/ui/Element.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "input/PointerEvents.h"
#include "level/SandboxItem.h"
#include "sim/checkpoints/VehicleRestartPhase.h"
#include "sim/events/EventStage.h"
#include "sim/hydraulics/HydraulicsPhase.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "sim/vehicles/ZedAxisVehicle.h"

FIELDS_OF(EventUnit, m_BackgroundHover, m_BackgroundSelected, m_Icon, m_Text, m_IconEvents, m_InsertLine,
          m_InsertLineTop, m_InsertLineBottom, m_Off, m_RectTransform)

namespace {

template <class Kind>
Kind* SourceAs(const EventUnit& unit, EventUnitType type) {
    // As the type has to match, at most one of the four getters below returns an object for a
    // given unit.
    return unit.m_Type == type && unit.m_SourceObject ? unit.m_SourceObject->Get<Kind>() : nullptr;
}

}  // namespace

// Leaves the stage's list by itself, so a loop over m_Units must not cause this to run.
void EventUnit::Destroyed() {
    if (m_ParentStage) std::erase(m_ParentStage->m_Units, this);
}

HydraulicsPhase* EventUnit::GetHydraulicsPhase() const {
    return SourceAs<HydraulicsPhase>(*this, EventUnitType::HYDRAULICS_PHASE);
}

Vehicle* EventUnit::GetVehicle() const {
    return SourceAs<Vehicle>(*this, EventUnitType::VEHICLE);
}

VehicleRestartPhase* EventUnit::GetVehicleRestartPhase() const {
    return SourceAs<VehicleRestartPhase>(*this, EventUnitType::VEHICLE_RESTART_PHASE);
}

ZedAxisVehicle* EventUnit::GetZedAxisVehicle() const {
    return SourceAs<ZedAxisVehicle>(*this, EventUnitType::ZED_AXIS_VEHICLE);
}

// Calls `action` with the source object as its own class. All four classes have a guid, a delay and
// StartSimulation.
template <class Action>
void EventUnit::WithSource(Action action) const {
    // The action must compile for all four classes, but is called at most once.
    if (auto* phase = GetHydraulicsPhase()) action(*phase);
    if (auto* vehicle = GetVehicle()) action(*vehicle);
    if (auto* restart = GetVehicleRestartPhase()) action(*restart);
    if (auto* vehicle = GetZedAxisVehicle()) action(*vehicle);
}

// Returns an empty guid if the source is gone or the unit has no type.
std::string EventUnit::GetSourceGuid() const {
    std::string guid;
    WithSource([&](const auto& source) { guid = source.m_Guid; });
    return guid;
}

void EventUnit::FixedUpdate_Manual() {
    m_ElapsedSeconds += engine::Time::FixedStep;
    if (m_StartedSimulation) return;
    WithSource([this](const auto& source) {
        // The delay has to be exceeded, not just reached. With a delay of 1 second and steps of
        // 0.25, the clock shows exactly 1 after four steps, and the source starts in the fifth.
        // Without a delay it starts in the first step.
        if (m_ElapsedSeconds > source.m_TimeDelaySeconds) StartSimulation();
    });
}

void EventUnit::StartSimulation() {
    m_StartedSimulation = !IsEmpty();
    WithSource([](auto& source) { source.StartSimulation(); });
}

bool EventUnit::IsComplete() const {
    if (!m_StartedSimulation) return false;
    if (const auto* phase = GetHydraulicsPhase()) return phase->IsComplete();
    if (const auto* vehicle = GetVehicle()) return vehicle->HasArrived();
    if (const auto* restart = GetVehicleRestartPhase()) return restart->IsComplete();
    if (const auto* vehicle = GetZedAxisVehicle()) return vehicle->TravelledCompletelyOutOfWorld();
    // The source was destroyed after the start, so there is nothing left to wait for.
    return true;
}

Vehicle* EventUnit::GetHungVehicle() const {
    if (IsComplete()) return nullptr;
    const VehicleRestartPhase* restart = GetVehicleRestartPhase();
    // A restart phase is judged by the vehicle that it restarts. Hydraulics phases and
    // ZedAxisVehicles give null here, so they never count as hung.
    Vehicle* vehicle = restart ? Vehicles::FindByGuid(restart->m_VehicleGuid) : GetVehicle();
    return vehicle && vehicle->m_NumSecondsNoProgressWithMotorOn > NO_PROGRESS_TIMEOUT_SECONDS ? vehicle
                                                                                               : nullptr;
}

void EventUnit::Restore() {
    m_StartedSimulation = false;
    m_ElapsedSeconds = 0.0f;
}

void EventUnit::SetSprite(const engine::SceneObject& source) {
    if (const auto* item = source.Get<SandboxItem>()) m_Icon->m_Picture = item->m_Sprite;
    if (!source.Get<VehicleRestartPhase>()) return;
    // Make room for the caption.
    m_Icon->GetTransform().SetLocalScale({0.7f, 0.7f, 1.0f});
    m_Icon->GetElement().SetPosition({0.0f, 7.6f});
}

void EventUnit::SetText(std::string text) {
    m_Text->Object().SetActive(true);
    m_Text->SetText(std::move(text));
}
