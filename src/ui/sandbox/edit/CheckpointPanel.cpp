/*
 * Shows one checkpoint as a row and lets the player edit or delete it. Show stores the checkpoint
 * that both buttons then work on.
 */
#include "ui/sandbox/edit/CheckpointPanel.h"

#include "engine/content/FieldValues.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Button.h"
#include "level/editor/SandboxUndo.h"
#include "sim/checkpoints/Checkpoint.h"
#include "sim/vehicles/Vehicle.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/sandbox/edit/Panel_SandboxEditCheckpoint.h"
#include "ui/sandbox/edit/Panel_SandboxEditVehicleCheckpoints.h"

FIELDS_OF(CheckpointPanel, m_DisplayName, m_EditButton, m_DeleteButton)

void CheckpointPanel::Created() {
    Connect(*m_EditButton, this, &CheckpointPanel::OnEdit);
    Connect(*m_DeleteButton, this, &CheckpointPanel::OnDelete);
}

void CheckpointPanel::Show(Checkpoint& checkpoint) {
    m_Checkpoint = &checkpoint;
    m_DisplayName->SetText(checkpoint.GetTextMeshString());
}

void CheckpointPanel::OnEdit() {
    if (!m_Checkpoint) return;
    Panel_SandboxEditCheckpoint& panel = *GameUI::m_Instance->m_SandboxEditCheckpoint;
    SandboxEditPanel::SelectAndShow(*m_Checkpoint, panel);
    // Set after the panel is shown, because the panel clears this flag whenever it is disabled.
    panel.m_SelectVehicleOnDelete = true;
}

void CheckpointPanel::OnDelete() {
    if (!m_Checkpoint) return;
    // The reference is emptied before the checkpoint is destroyed, so a second click finds null
    // and does nothing.
    std::exchange(m_Checkpoint, nullptr)->DestroyManual();
    SandboxUndo::SnapShotIfChanged();
    // The list still has a row for the deleted checkpoint, so it is refreshed for the selected
    // vehicle.
    if (Vehicle* vehicle = SandboxSelectionSet::GetSelectedVehicle())
        GameUI::m_Instance->m_SandboxEditVehicleCheckpoints->RefreshProperties(*vehicle);
}
