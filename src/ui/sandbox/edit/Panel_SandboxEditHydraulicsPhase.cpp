/*
 * Connects the delete button once in Created, and on each Refresh passes the time delay field to
 * RefreshFields with the phase whose value it shows.
 */
#include "ui/sandbox/edit/Panel_SandboxEditHydraulicsPhase.h"

#include "engine/content/FieldValues.h"
#include "engine/ui/controls/Button.h"
#include "sim/hydraulics/HydraulicsPhase.h"
#include "ui/sandbox/fields/SandboxInputField.h"

FIELDS_OF_DERIVED(Panel_SandboxEditHydraulicsPhase, SandboxEditPanel, m_InputFieldTimeDelay, m_DeleteButton)

void Panel_SandboxEditHydraulicsPhase::Created() {
    OnDelete(*m_DeleteButton);
}

void Panel_SandboxEditHydraulicsPhase::Refresh(HydraulicsPhase& phase) {
    RefreshFields(phase, {m_InputFieldTimeDelay});
}
