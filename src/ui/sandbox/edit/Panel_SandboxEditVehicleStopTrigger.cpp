/*
 * Edits a flag's height, rotation and flip. Both the toggle and the flip key go through
 * SetFlipped, and Refresh sets the controls from the flag when its values are to be shown.
 */
#include "ui/sandbox/edit/Panel_SandboxEditVehicleStopTrigger.h"

#include "engine/content/FieldValues.h"
#include "engine/ui/controls/Toggle.h"
#include "level/editor/SandboxUndo.h"
#include "sim/checkpoints/VehicleStopTrigger.h"
#include "ui/sandbox/fields/SandboxInputField.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF_DERIVED(Panel_SandboxEditVehicleStopTrigger, SandboxEditPanel, m_InputFieldRot, m_InputFieldHeight,
                  m_FlipToggle)

void Panel_SandboxEditVehicleStopTrigger::Created() {
    OnToggle(*m_FlipToggle, [](VehicleStopTrigger& trigger, bool isOn) { trigger.SetFlipped(isOn); });
}

void Panel_SandboxEditVehicleStopTrigger::Refresh(VehicleStopTrigger& trigger) {
    RefreshFields(trigger, {m_InputFieldHeight, m_InputFieldRot});
    m_FlipToggle->SetOn(trigger.m_Flipped);
}

void Panel_SandboxEditVehicleStopTrigger::ProcessInput(VehicleStopTrigger& trigger) {
    if (FlipKeyPressed()) {
        InterfaceAudio::Play("ui_settings_toggle");
        trigger.SetFlipped(!trigger.m_Flipped);
        // The toggle is set from the flag's new state, so the two agree after a key press.
        m_FlipToggle->SetOn(trigger.m_Flipped);
        SandboxUndo::SnapShotIfChanged();
    }
    // Rotation keys are handled even if the flip key wasn't pressed.
    ProcessRotationKeys(*m_InputFieldRot);
}

void Panel_SandboxEditVehicleStopTrigger::OnStopVehicleChanged() {
    InterfaceAudio::Play("ui_menu_select");
}
