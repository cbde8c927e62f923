#pragma once

#include <string>

#include "engine/scene/Component.h"

class EventUnit;
class SandboxItem;
class Vehicle;

// An event in a timeline: a vehicle that was stopped at a checkpoint drives on, or back.
class VehicleRestartPhase : public engine::Component {
    FIELDS(VehicleRestartPhase)

    float m_TimeDelaySeconds = 0.0f;  // after its stage has started
    std::string m_Guid;               // the checkpoint refers to the phase by it
    engine::Ref<SandboxItem> m_SandboxItem;
    std::string m_VehicleGuid;

    void Created() override;
    void Destroyed() override;

    void AddToEventEdtior();
    void RefreshEventUnitLabel();
    void StartSimulation();
    bool IsComplete() const;
    bool HasPendingRestartForVehicle(const Vehicle& vehicle) const;
    static bool EventUnitIsPendingRestartForVehicle(const EventUnit& unit, const Vehicle& vehicle);

  private:
    bool IsCheckpointPickedUpBy(const Vehicle& vehicle) const;
};
