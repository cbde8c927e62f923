/*
 * Declares a panel with six number fields and a toggle, which Refresh fills from the vehicle.
 */
#pragma once

#include "ui/sandbox/edit/SandboxEditPanel.h"

class Vehicle;

// The level editor's panel for the weight and the engine of the selected vehicle.
class Panel_SandboxEditVehiclePhysics : public SandboxEditPanelOf<Vehicle> {
    FIELDS(Panel_SandboxEditVehiclePhysics)
    engine::Ref<SandboxInputField> m_InputFieldSpeed, m_InputFieldWeight, m_InputFieldAcceleration,
        m_InputFieldBrakingForceMultiplier, m_InputFieldDesiredAcceleration, m_InputFieldShocksMultiplier;
    engine::Ref<engine::Toggle> m_IdleOnDownhillToggle;
    engine::Ref<engine::Button> m_ButtonDefaults, m_ButtonBack;

    void ExitVehiclePhysicsEditMode() const;

    void Created() override;
    void Update() override;

  private:
    void Refresh(Vehicle& vehicle) override;
    // Has no vehicle parameter, unlike Refresh, because it runs after a question to the player and
    // must look up the selection itself.
    void ConfirmOnDefaults();
};
