/*
 * Shows the time delay of the selected phase; the panel has no other control, so Refresh is all it
 * implements.
 */
#include "ui/sandbox/edit/Panel_SandboxEditVehicleRestartPhase.h"

#include "engine/content/FieldValues.h"
#include "sim/checkpoints/VehicleRestartPhase.h"
#include "ui/sandbox/fields/SandboxInputField.h"

FIELDS_OF_DERIVED(Panel_SandboxEditVehicleRestartPhase, SandboxEditPanel, m_InputFieldTimeDelay)

void Panel_SandboxEditVehicleRestartPhase::Refresh(VehicleRestartPhase& phase) {
    RefreshFields(phase, {m_InputFieldTimeDelay});
}
