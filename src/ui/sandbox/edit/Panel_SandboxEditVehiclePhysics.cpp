/*
 * Edits the selected vehicle's driving values and can reset them to their defaults. The reset runs
 * in two steps: the button only opens a question, and ConfirmOnDefaults does the work once it is
 * accepted. The back button, the cancel key and a change of selection all lead through
 * ExitVehiclePhysicsEditMode to the vehicle's main panel.
 */
#include "ui/sandbox/edit/Panel_SandboxEditVehiclePhysics.h"

#include "engine/content/FieldValues.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/Toggle.h"
#include "foundation/Localize.h"
#include "game/input/GameStateCommonInput.h"
#include "level/editor/SandboxUndo.h"
#include "sim/vehicles/Vehicle.h"
#include "ui/GameUI.h"
#include "ui/menus/MenuKeys.h"
#include "ui/popups/PopUpMessage.h"
#include "ui/sandbox/edit/Panel_SandboxEditVehicle.h"
#include "ui/sandbox/fields/SandboxInputField.h"

FIELDS_OF_DERIVED(Panel_SandboxEditVehiclePhysics, SandboxEditPanel, m_InputFieldSpeed, m_InputFieldWeight,
                  m_InputFieldAcceleration, m_InputFieldBrakingForceMultiplier,
                  m_InputFieldDesiredAcceleration, m_InputFieldShocksMultiplier, m_IdleOnDownhillToggle,
                  m_ButtonDefaults, m_ButtonBack)

void Panel_SandboxEditVehiclePhysics::Created() {
    OnToggle(*m_IdleOnDownhillToggle, [](Vehicle& vehicle, bool isOn) { vehicle.m_IdleOnDownhill = isOn; });
    OnClick(*m_ButtonDefaults, "ui_menu_select", [this] {
        PopUpMessage::AskBeforeLoss(Localize::Get("POPUP_RESET_PHYSICS"), [this] { ConfirmOnDefaults(); });
    });
    OnClick(*m_ButtonBack, nullptr, [this] { ExitVehiclePhysicsEditMode(); });
}

void Panel_SandboxEditVehiclePhysics::Update() {
    // The cancel key doesn't count while keyboard input is to be ignored for this panel.
    const bool isEscaped =
        MenuKeys::Cancels() && !GameStateCommonInput::IgnoreKeyboardInputForPanel(Object());
    if (isEscaped || AnotherIsSelected()) ExitVehiclePhysicsEditMode();
}

void Panel_SandboxEditVehiclePhysics::Refresh(Vehicle& vehicle) {
    RefreshFields(vehicle, {m_InputFieldSpeed, m_InputFieldWeight, m_InputFieldAcceleration,
                            m_InputFieldBrakingForceMultiplier, m_InputFieldDesiredAcceleration,
                            m_InputFieldShocksMultiplier});
    m_IdleOnDownhillToggle->SetOn(vehicle.m_IdleOnDownhill);
}

void Panel_SandboxEditVehiclePhysics::ConfirmOnDefaults() {
    // The vehicle is looked up only now, not when the question was opened, because the selection
    // may have changed or ended in between.
    Vehicle* vehicle = Selected();
    if (!vehicle) return;
    vehicle->SetDefaultPhysicsProperties();
    SandboxUndo::SnapShotIfChanged();
    // The reset changes the vehicle behind the controls, so they have to be filled again.
    RefreshProperties(*vehicle);
}

void Panel_SandboxEditVehiclePhysics::ExitVehiclePhysicsEditMode() const {
    SwitchToPanel(*GameUI::m_Instance->m_SandboxEditVehicle);
}
