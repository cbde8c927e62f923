/*
 * Edits a checkpoint and keeps the objects that depend on it in step with its flags. Created ties
 * each control to a handler that receives the checkpoint. The toggle handlers store the flag, then
 * create or destroy the timeline or restart phase that goes with it. Refresh works the other way
 * and copies the flags to the toggles.
 */
#include "ui/sandbox/edit/Panel_SandboxEditCheckpoint.h"

#include "engine/content/FieldValues.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/Toggle.h"
#include "foundation/utils/Utils.h"
#include "level/editor/SandboxUndo.h"
#include "sim/checkpoints/Checkpoint.h"
#include "sim/checkpoints/Checkpoints.h"
#include "sim/checkpoints/VehicleRestartPhase.h"
#include "sim/checkpoints/VehicleRestartPhases.h"
#include "sim/events/EventTimeline.h"
#include "sim/events/EventTimelines.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "ui/GameUI.h"
#include "ui/sandbox/edit/Panel_SandboxEditVehicle.h"
#include "ui/sandbox/edit/Panel_SandboxEditVehicleCheckpoints.h"

FIELDS_OF_DERIVED(Panel_SandboxEditCheckpoint, SandboxEditPanel, m_TriggerTimelineToggle, m_StopToggle,
                  m_ReverseOnRestartToggle, m_CarButton, m_DeleteButton)

namespace {

// The flags show in two places, on the sign in the level and on the icon of the timeline. A
// checkpoint that starts no timeline has only the sign.
void RefreshSignAndIcon(Checkpoint& checkpoint) {
    checkpoint.RefreshMesh();
    if (checkpoint.m_Timeline) checkpoint.m_Timeline->SetCheckpointSprite();
}

}  // namespace

void Panel_SandboxEditCheckpoint::Created() {
    OnToggle(*m_TriggerTimelineToggle, OnTriggerTimelineToggle);
    // Needs a Refresh after the change, because the stop flag decides whether the reverse toggle
    // can be used. OnStopToggle is static and can't do this itself.
    OnToggle(*m_StopToggle, [this](Checkpoint& checkpoint, bool isOn) {
        OnStopToggle(checkpoint, isOn);
        Refresh(checkpoint);
    });
    OnToggle(*m_ReverseOnRestartToggle, OnReverseOnRestartToggle);
    OnButton(*m_CarButton, "ui_menu_select", OnCar);
    OnButton(*m_DeleteButton, "ui_build_delete", [this](Checkpoint& checkpoint) { Delete(checkpoint); });
}

void Panel_SandboxEditCheckpoint::Disabled() {
    SandboxEditPanelOf::Disabled();
    // The flag holds for one showing of the panel. CheckpointPanel sets it again each time it
    // opens the panel.
    m_SelectVehicleOnDelete = false;
}

// Switching the stop off locks the reverse toggle but leaves the stored reverse flag as it is, so
// it still applies when the stop is switched on again.
void Panel_SandboxEditCheckpoint::Refresh(Checkpoint& checkpoint) {
    m_TriggerTimelineToggle->SetOn(checkpoint.m_TriggerTimeline);
    m_StopToggle->SetOn(checkpoint.m_StopVehicle);
    m_ReverseOnRestartToggle->SetOn(checkpoint.m_ReverseVehicleOnRestart);
    // Only a vehicle that stops can turn around.
    m_ReverseOnRestartToggle->m_IsInteractable = checkpoint.m_StopVehicle;
}

void Panel_SandboxEditCheckpoint::OnTriggerTimelineToggle(Checkpoint& checkpoint, bool isOn) {
    checkpoint.m_TriggerTimeline = isOn;
    if (!isOn && checkpoint.m_Timeline) EventTimelines::DestroyCheckpointTimeline(checkpoint);
    // Only switching on without a timeline goes further. A repeated "on" therefore doesn't create
    // a second timeline for the same checkpoint.
    if (!isOn || checkpoint.m_Timeline) return;
    EventTimeline* timeline = EventTimelines::CreateTimeline();
    if (!timeline) return;
    timeline->m_Header->SetText(checkpoint.GetTextMeshString());
    // The link is made in both directions, and the sprite is set only after that, when the
    // timeline knows its checkpoint.
    timeline->m_Checkpoint = &checkpoint;
    checkpoint.m_Timeline = timeline;
    timeline->SetCheckpointSprite();
}

void Panel_SandboxEditCheckpoint::OnStopToggle(Checkpoint& checkpoint, bool isOn) {
    checkpoint.m_StopVehicle = isOn;
    // The sign and icon are refreshed after this, when the flag and the phase have both changed.
    isOn ? CreateRestartVehiclePhase(checkpoint) : DeleteRestartVehiclePhase(checkpoint);
    RefreshSignAndIcon(checkpoint);
}

void Panel_SandboxEditCheckpoint::OnReverseOnRestartToggle(Checkpoint& checkpoint, bool isOn) {
    checkpoint.m_ReverseVehicleOnRestart = isOn;
    RefreshSignAndIcon(checkpoint);
}

void Panel_SandboxEditCheckpoint::CreateRestartVehiclePhase(Checkpoint& checkpoint) {
    // A restart phase belongs to a vehicle by guid. If the checkpoint's vehicle isn't found, no
    // phase is made.
    if (!Vehicles::FindByGuid(checkpoint.m_VehicleGuid)) return;
    VehicleRestartPhase* phase =
        VehicleRestartPhases::CreatePhase({}, Utils::GenerateUniqueId(), checkpoint.m_VehicleGuid);
    if (!phase) return;
    // This guid is the checkpoint's only link to the phase. DeleteRestartVehiclePhase finds the
    // phase by it.
    checkpoint.m_VehicleRestartPhaseGuid = phase->m_Guid;
    phase->AddToEventEdtior();
}

// The checkpoint keeps the guid of the deleted phase, which then names nothing.
void Panel_SandboxEditCheckpoint::DeleteRestartVehiclePhase(const Checkpoint& checkpoint) {
    // If the phase is already gone, nothing is found and the call has no effect.
    if (VehicleRestartPhase* phase = VehicleRestartPhases::FindByGuid(checkpoint.m_VehicleRestartPhaseGuid))
        VehicleRestartPhases::DestroyPhase(*phase);
}

void Panel_SandboxEditCheckpoint::OnCar(const Checkpoint& checkpoint) {
    if (const Vehicle* vehicle = Vehicles::FindByGuid(checkpoint.m_VehicleGuid))
        SelectAndShow(*vehicle, *GameUI::m_Instance->m_SandboxEditVehicleCheckpoints);
}

void Panel_SandboxEditCheckpoint::Delete(Checkpoint& checkpoint) {
    // Looked up first, because the checkpoint's guid can't be read once the checkpoint is
    // destroyed.
    const Vehicle* vehicle = Vehicles::FindByGuid(checkpoint.m_VehicleGuid);
    // Done while the checkpoint still exists, so that the selection doesn't keep a destroyed
    // object.
    SandboxSelectionSet::CancelSelection();
    Checkpoints::DestroyCheckpoint(checkpoint);
    // Taken after the destruction, so that the snapshot holds the level without the checkpoint.
    SandboxUndo::SnapShotIfChanged();
    if (vehicle && m_SelectVehicleOnDelete)
        SelectAndShow(*vehicle, *GameUI::m_Instance->m_SandboxEditVehicle);
    Object().SetActive(false);
}
