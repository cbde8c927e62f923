/*
 * Edits the height and the position lock of a water block. The two are refreshed by different
 * methods: Refresh sets the lock, and RefreshPosition the height.
 */
#include "ui/sandbox/edit/Panel_SandboxEditWater.h"

#include "engine/content/FieldValues.h"
#include "engine/ui/controls/Toggle.h"
#include "sim/water/WaterBlock.h"
#include "ui/sandbox/fields/SandboxInputField.h"

FIELDS_OF_DERIVED(Panel_SandboxEditWater, SandboxEditPanel, m_InputFieldHeight, m_LockPositionToggle)

void Panel_SandboxEditWater::Created() {
    OnToggle(*m_LockPositionToggle, [](WaterBlock& water, bool isOn) { water.m_LockPosition = isOn; });
}

void Panel_SandboxEditWater::RefreshPosition(const engine::Component& object) const {
    SandboxEditPanel::RefreshPosition(object);
    // Kept with the position, so a position refresh alone also updates the height.
    RefreshFields(object, {m_InputFieldHeight});
}

void Panel_SandboxEditWater::Refresh(WaterBlock& water) {
    m_LockPositionToggle->SetOn(water.m_LockPosition);
}
