#pragma once

#include <string>

#include "engine/scene/Component.h"

class EventUnit;
class SandboxItem;
class Vehicle;

// The moment of the run in which a vehicle that was halted at a checkpoint drives on, or back.
class VehicleRestartPhase : public engine::Component {
    FIELDS(VehicleRestartPhase)

    float m_TimeDelaySeconds = 0.0f;  // within its stage
    std::string m_Guid;               // its checkpoint names it by this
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
