/*
 * Edits a vehicle's type, rotation, time delay and flip, and opens the panels for its physics and
 * checkpoints. Most controls change the selected vehicle in place. Choosing another type instead
 * creates a new vehicle with the old one's pose and guid, copies the kept properties and removes
 * the old one. The type list is kept in the dropdown itself, and TypeList only wraps it.
 */
#include "ui/sandbox/edit/Panel_SandboxEditVehicle.h"

#include "engine/content/FieldValues.h"
#include "engine/picking/BoxCollider.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/DropDown.h"
#include "engine/ui/controls/Toggle.h"
#include "foundation/Prefabs.h"
#include "level/editor/SandboxUndo.h"
#include "sim/checkpoints/Checkpoint.h"
#include "sim/events/EventTimeline.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "ui/GameUI.h"
#include "ui/sandbox/edit/Panel_SandboxEditVehicleCheckpoints.h"
#include "ui/sandbox/edit/Panel_SandboxEditVehiclePhysics.h"
#include "ui/sandbox/edit/VehicleTypeList.h"
#include "ui/sandbox/fields/SandboxInputField.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF_DERIVED(Panel_SandboxEditVehicle, SandboxEditPanel, m_VehicleTypeDropdown, m_InputFieldRot,
                  m_InputFieldTimeDelay, m_FlipToggle, m_ButtonDuplicate, m_ButtonPhysics,
                  m_ButtonCheckpoints, m_ButtonDelete)

namespace {

// Copies what a vehicle keeps when its type changes. Its flag and checkpoints find the new vehicle by its
// guid, which is the old one's.
void CopyProperties(const Vehicle& from, Vehicle& to) {
    to.m_RotationDegrees = from.m_RotationDegrees;
    to.m_TimeDelaySeconds = from.m_TimeDelaySeconds;
    to.m_OrderedCheckpoints = from.m_OrderedCheckpoints;
    to.SetFlipped(from.m_Flipped);
    // Only modified physics are carried over. A vehicle with unmodified physics hands over
    // nothing, so the new one keeps the values it was created with.
    if (from.HasModifiedPhysicsProperties()) to.CopyPhysicsPropertiesFrom(from);
    to.m_Checkpoints = from.m_Checkpoints;
    // Comes after the checkpoints have been handed over, so that they already belong to the new
    // vehicle when the colour is set.
    to.SetFlagAndCheckpointColor();
}

}  // namespace

void Panel_SandboxEditVehicle::Created() {
    // The index from the dropdown is ignored, because OnVehicleTypeChanged asks TypeList for the
    // chosen type.
    m_VehicleTypeDropdown->m_OnChange.Add(this, [this](int) { OnVehicleTypeChanged(); });
    OnToggle(*m_FlipToggle, [](Vehicle& vehicle, bool isOn) { vehicle.SetFlipped(isOn); });
    OnButton(*m_ButtonPhysics, "ui_menu_select",
             [](Vehicle&) { SwitchToPanel(*GameUI::m_Instance->m_SandboxEditVehiclePhysics); });
    OnButton(*m_ButtonCheckpoints, "ui_menu_select",
             [](Vehicle&) { SwitchToPanel(*GameUI::m_Instance->m_SandboxEditVehicleCheckpoints); });
    OnDuplicate(*m_ButtonDuplicate, GenericPlaceSound, [](Vehicle& vehicle) {
        return vehicle.Duplicate({vehicle.m_StaticBoundingBox->m_Size.x, 0.0f});
    });
    OnDelete(*m_ButtonDelete);
}

void Panel_SandboxEditVehicle::Enabled() {
    // The dropdown is filled before the base class enables the panel, so that the entries exist
    // when a vehicle's type is shown.
    TypeList().Populate();
    SandboxEditPanelOf::Enabled();
}

// Built anew for each call. It can be a temporary because the entries and the choice live in the
// dropdown.
VehicleTypeList Panel_SandboxEditVehicle::TypeList() const {
    return {*m_VehicleTypeDropdown, Prefabs::Instance().Vehicles(), "vehicle"};
}

// Fills the list again and then shows the selected vehicle's type in it. With nothing selected the
// list is left as it is, and Enabled fills it the next time.
void Panel_SandboxEditVehicle::ForceVehicleDropdownRefresh() {
    if (const Vehicle* vehicle = Selected()) TypeList().PopulateAndShow(vehicle->Object());
}

bool Panel_SandboxEditVehicle::VehicleTypeDropDownHasScrollFocus() const {
    return TypeList().HasScrollFocus();
}

void Panel_SandboxEditVehicle::Refresh(Vehicle& vehicle) {
    TypeList().Show(vehicle.Object());
    RefreshFields(vehicle, {m_InputFieldRot, m_InputFieldTimeDelay});
    m_FlipToggle->SetOn(vehicle.m_Flipped);
}

void Panel_SandboxEditVehicle::ProcessInput(Vehicle& vehicle) {
    if (FlipKeyPressed()) {
        vehicle.SetFlipped(!vehicle.m_Flipped);
        m_FlipToggle->SetOn(vehicle.m_Flipped);
        SandboxUndo::SnapShotIfChanged();
    }
    // Runs whether or not the flip key was pressed, so both can take effect in the same call.
    ProcessRotationKeys(*m_InputFieldRot);
}

void Panel_SandboxEditVehicle::OnVehicleTypeChanged() const {
    InterfaceAudio::Play("ui_menu_select");
    Vehicle* old = Selected();
    // Null when nothing is selected or no type is found, and then the vehicle stays as it is.
    const engine::SceneObject* type = old ? TypeList().FindChosenType(old->Object()) : nullptr;
    if (!type) return;
    const engine::Transform& pose = old->GetTransform();
    // The new vehicle takes over the guid, which is how the flag and the checkpoints go on finding
    // their vehicle.
    Vehicle* vehicle = Vehicles::CreateVehicle(type, pose.Position(), pose.Rotation(), old->m_Guid);
    // Nothing has been changed up to here, so if creation fails the old vehicle remains in use.
    if (!vehicle) return;
    CopyProperties(*old, *vehicle);
    Vehicles::Remove(*old);
    VehicleTypeList::Replace(old->Object(), vehicle->Object());
    // The timelines' sprites are set only after CopyProperties has handed over the checkpoints and
    // set their colour. Empty entries and checkpoints without a timeline are skipped.
    for (const Checkpoint* checkpoint : vehicle->m_Checkpoints)
        if (checkpoint && checkpoint->m_Timeline) checkpoint->m_Timeline->SetCheckpointSprite();
    SandboxUndo::SnapShotIfChanged();
}
