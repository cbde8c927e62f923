/*
 * Lists the selected vehicle's checkpoints as rows and adds new checkpoints. Refresh throws all
 * rows away and builds them again from the vehicle's list, while the add button appends a single
 * row for the checkpoint it has just created. A checkpoint and its vehicle are linked both ways:
 * the vehicle holds it in a list, and the checkpoint holds the vehicle's guid. Leaving the panel
 * leads back to the vehicle's main panel.
 */
#include "ui/sandbox/edit/Panel_SandboxEditVehicleCheckpoints.h"

#include "engine/content/FieldValues.h"
#include "engine/core/Log.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/Toggle.h"
#include "foundation/Prefabs.h"
#include "foundation/utils/Utils.h"
#include "level/SandboxItems.h"
#include "level/editor/SandboxUndo.h"
#include "level/terrain/TerrainIsland.h"
#include "level/terrain/TerrainIslands.h"
#include "sim/checkpoints/Checkpoint.h"
#include "sim/checkpoints/Checkpoints.h"
#include "sim/vehicles/Vehicle.h"
#include "ui/GameUI.h"
#include "ui/sandbox/edit/CheckpointPanel.h"
#include "ui/sandbox/edit/Panel_SandboxEditVehicle.h"
#include "ui/sandbox/fields/ScrollWatch.h"

FIELDS_OF_DERIVED(Panel_SandboxEditVehicleCheckpoints, SandboxEditPanel, m_OrderedCheckpointsToggle,
                  m_ButtonAdd, m_ButtonBack, m_CheckpointsParent, m_Body)

namespace {

// Halfway between the banks, at the height at which new flags stand.
std::optional<engine::Vector3> NewCheckpointPosition() {
    const TerrainIsland *left = TerrainIslands::GetLeftTerrain(), *right = TerrainIslands::GetRightTerrain();
    // Both banks are needed for the middle. If both are missing, only the right one is reported.
    if (!left || !right) {
        engine::LogWarning(!right ? "Could not find right terrain for placing vehicle checkpoint"
                                  : "Could not find left terrain for placing vehicle goal flag");
        return std::nullopt;
    }
    if (!right->m_SpawnPoint)
        engine::LogWarning(
            "Right terrain requires a TerrainIslandSpawnPoint for default vehicle goal location");
    // Only the height is taken from here. Without a spawn point the bank's own position supplies
    // it.
    const engine::Transform& ground =
        right->m_SpawnPoint ? right->m_SpawnPoint->GetTransform() : right->GetTransform();
    // Banks at x = -10 and x = 30 give x = 10. The y of this middle is not used.
    const engine::Vector3 middle =
        (left->GetTransform().Position() + right->GetTransform().Position()) * 0.5f;
    return GameUI::SnapPosToGrid({middle.x, ground.Position().y, middle.z});
}

}  // namespace

void Panel_SandboxEditVehicleCheckpoints::Created() {
    OnToggle(*m_OrderedCheckpointsToggle, [this](Vehicle& vehicle, bool isOn) {
        vehicle.m_OrderedCheckpoints = isOn;
        Refresh(vehicle);  // the order is part of the checkpoints' labels
    });
    OnButton(*m_ButtonAdd, "ui_menu_select", [this](Vehicle& vehicle) {
        // Creation can fail, and then no row is added.
        if (Checkpoint* checkpoint = CreateCheckpointForVehicle(vehicle)) CreateCheckpointPanel(*checkpoint);
    });
    OnClick(*m_ButtonBack, nullptr, [this] { ExitVehicleCheckpointsEditMode(); });
}

void Panel_SandboxEditVehicleCheckpoints::Update() {
    // The rows belong to one vehicle, so the panel closes when the selection moves to something
    // else.
    if (AnotherIsSelected()) ExitVehicleCheckpointsEditMode();
}

void Panel_SandboxEditVehicleCheckpoints::Refresh(Vehicle& vehicle) {
    m_OrderedCheckpointsToggle->SetOn(vehicle.m_OrderedCheckpoints);
    // Inactive rows are included so that none stays behind, and they are destroyed at once so that
    // old and new rows never stand in the list together.
    for (const CheckpointPanel* row : m_CheckpointsParent->GetAllBelow<CheckpointPanel>(engine::InactiveToo))
        row->Object().DestroyNow();
    // The vehicle's list can contain empty entries, which get no row.
    for (Checkpoint* checkpoint : vehicle.m_Checkpoints)
        if (checkpoint) CreateCheckpointPanel(*checkpoint);
}

void Panel_SandboxEditVehicleCheckpoints::CreateCheckpointPanel(Checkpoint& checkpoint) const {
    engine::SceneObject& row =
        engine::SceneObject::Copy(*Prefabs::Instance().m_CheckpointPanel, m_CheckpointsParent);
    row.Get<CheckpointPanel>()->Show(checkpoint);
}

// Creates the checkpoint, links it to the vehicle and takes the undo snapshot, but makes no row.
// That is left to the caller, so this needs no open panel.
Checkpoint* Panel_SandboxEditVehicleCheckpoints::CreateCheckpointForVehicle(Vehicle& vehicle) {
    const std::optional<engine::Vector3> position = NewCheckpointPosition();
    if (!position) return nullptr;
    const engine::SceneObject* star = Prefabs::Instance().m_CheckpointStar;
    Checkpoint* checkpoint = Checkpoints::CreateCheckpoint(
        star, vehicle.m_DominantColor, *position, star->transform.Rotation(), Utils::GenerateUniqueId());
    if (!checkpoint) return nullptr;
    checkpoint->m_VehicleGuid = vehicle.m_Guid;
    // The star's height can only be measured once it exists, so it is created at the ground
    // position and then raised. With ground at y = 5 and a star 2 high, it ends at y = 7.
    const float starHeight = checkpoint->m_StarMeshRenderer->WorldBounds().Size().y;
    checkpoint->GetTransform().SetPosition(*position + engine::Vector3(0.0f, starHeight));
    // Done after the star is raised, since overlaps depend on the final position.
    SandboxItems::ResolveOverlap(*checkpoint->m_SandboxItem);
    vehicle.m_Checkpoints.emplace_back(checkpoint);
    // The label contains the checkpoint's order, so it is updated only after the checkpoint is in
    // the vehicle's list. Overlapping labels are resolved after that, when the text is final.
    checkpoint->UpdateFloatingText();
    SandboxItems::ResolveOverlappingFloatingText();
    // Comes last, so that the snapshot holds the final position and the link to the vehicle.
    SandboxUndo::SnapShotIfChanged();
    return checkpoint;
}

void Panel_SandboxEditVehicleCheckpoints::ExitVehicleCheckpointsEditMode() const {
    SwitchToPanel(*GameUI::m_Instance->m_SandboxEditVehicle);
}

bool Panel_SandboxEditVehicleCheckpoints::IsDraggingScrollbar() const {
    return m_Body->IsDraggingScrollbar();
}

bool Panel_SandboxEditVehicleCheckpoints::HasScrollFocus() const {
    return m_Body->HasScrollFocus();
}
