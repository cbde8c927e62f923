/*
 * Applies the edits that the level's author makes to the selected ship or aircraft. TypeList
 * builds a short-lived VehicleTypeList around the dropdown whenever one is needed, so the panel
 * holds no list state of its own. A choice in the dropdown leads to OnVehicleTypeChanged, which
 * creates a vehicle of the new type in the old one's place and then lets VehicleTypeList::Replace
 * swap the two.
 */
#include "ui/sandbox/edit/Panel_SandboxEditZedAxisVehicle.h"

#include "engine/content/FieldValues.h"
#include "engine/picking/BoxCollider.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/DropDown.h"
#include "foundation/Prefabs.h"
#include "level/editor/SandboxUndo.h"
#include "sim/vehicles/ZedAxisVehicle.h"
#include "sim/vehicles/ZedAxisVehicles.h"
#include "ui/sandbox/edit/VehicleTypeList.h"
#include "ui/sandbox/fields/SandboxInputField.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF_DERIVED(Panel_SandboxEditZedAxisVehicle, SandboxEditPanel, m_VehicleTypeDropdown, m_InputRotation,
                  m_InputFieldSpeed, m_InputFieldTimeDelay, m_ButtonDuplicate, m_ButtonDelete)

void Panel_SandboxEditZedAxisVehicle::Created() {
    // The index is ignored because FindChosenType works from the dropdown's caption.
    m_VehicleTypeDropdown->m_OnChange.Add(this, [this](int) { OnVehicleTypeChanged(); });
    OnDuplicate(*m_ButtonDuplicate, GenericPlaceSound, [](ZedAxisVehicle& vehicle) {
        // For a collider 12 wide, Duplicate gets {12, 0}.
        return vehicle.Duplicate({vehicle.m_BoxCollider->m_Size.x, 0.0f});
    });
    OnDelete(*m_ButtonDelete);
}

void Panel_SandboxEditZedAxisVehicle::Enabled() {
    // The options must exist before the base class calls Refresh, which picks one of them.
    TypeList().Populate();
    SandboxEditPanelOf::Enabled();
}

VehicleTypeList Panel_SandboxEditZedAxisVehicle::TypeList() const {
    return {*m_VehicleTypeDropdown, Prefabs::Instance().ZedAxisVehicles(), "boat"};
}

void Panel_SandboxEditZedAxisVehicle::ForceVehicleDropdownRefresh() {
    if (const ZedAxisVehicle* vehicle = Selected()) TypeList().PopulateAndShow(vehicle->Object());
}

bool Panel_SandboxEditZedAxisVehicle::VehicleTypeDropDownHasScrollFocus() const {
    return TypeList().HasScrollFocus();
}

void Panel_SandboxEditZedAxisVehicle::Refresh(ZedAxisVehicle& vehicle) {
    TypeList().Show(vehicle.Object());
    RefreshFields(vehicle, {m_InputRotation, m_InputFieldSpeed, m_InputFieldTimeDelay});
}

// Speed and delay aren't copied from the old vehicle: those of a jet wouldn't suit a ship.
void Panel_SandboxEditZedAxisVehicle::OnVehicleTypeChanged() const {
    InterfaceAudio::Play("ui_menu_select");
    ZedAxisVehicle* old = Selected();
    // Null also if the caption names the vehicle's present type, so choosing that again rebuilds
    // nothing.
    const engine::SceneObject* type = old ? TypeList().FindChosenType(old->Object()) : nullptr;
    if (!type) return;
    const engine::Transform& pose = old->GetTransform();
    ZedAxisVehicle* vehicle =
        ZedAxisVehicles::CreateVehicle(type, pose.Position(), pose.Rotation(), old->m_Guid);
    // Nothing has been done to the old vehicle up to here, so a failed creation leaves the level
    // as it was.
    if (!vehicle) return;
    vehicle->m_RotationDegrees = old->m_RotationDegrees;
    ZedAxisVehicles::Remove(*old);
    VehicleTypeList::Replace(old->Object(), vehicle->Object());
    // Comes last so that the whole swap is one undo step.
    SandboxUndo::SnapShotIfChanged();
}
