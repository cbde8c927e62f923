/*
 * Fills a dropdown with translated type names and turns the chosen name back into a template. The
 * names serve as both label and key, so the list has to be populated again after a change of
 * language before Show or FindChosenType can match them. Replace then puts the new vehicle where
 * the old one was referred to.
 */
#include "ui/sandbox/edit/VehicleTypeList.h"

#include "engine/core/Log.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/DropDown.h"
#include "engine/ui/controls/ScrollBar.h"
#include "foundation/Localize.h"
#include "level/SandboxItemUtils.h"
#include "level/editor/SandboxSelectionSet.h"
#include "sim/events/EventTimelines.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/ZedAxisVehicle.h"
#include "ui/GameUI.h"
#include "ui/sandbox/Panel_SandboxMenu.h"
#include "ui/sandbox/events/EventEditor.h"

namespace {

// An object without a Vehicle must have a ZedAxisVehicle.
std::string TypeNameOf(const engine::SceneObject& object) {
    if (const auto* vehicle = object.Get<Vehicle>()) return Localize::Get(vehicle->m_DisplayNameLocKey);
    return Localize::Get(object.Get<ZedAxisVehicle>()->m_DisplayNameLocKey);
}

}  // namespace

void VehicleTypeList::Populate() const {
    std::vector<std::string> names;
    for (const engine::SceneObject* type : m_Templates) names.push_back(TypeNameOf(*type));
    m_DropDown.SetOptions(names);
}

void VehicleTypeList::Show(const engine::SceneObject& vehicle) const {
    GameUI::m_Instance->SetDropdownSelection(m_DropDown, TypeNameOf(vehicle));
}

void VehicleTypeList::PopulateAndShow(const engine::SceneObject& vehicle) const {
    Populate();
    Show(vehicle);
}

// Being over the sandbox menu is enough; the pointer needn't be over the list itself.
bool VehicleTypeList::HasScrollFocus() const {
    return m_DropDown.Object().GetBelow<engine::ScrollBar>() &&
           GameUI::PointerOver(Panel_SandboxMenu::StaticType());
}

const engine::SceneObject* VehicleTypeList::FindChosenType(const engine::SceneObject& vehicle) const {
    const std::string name = m_DropDown.Caption()->Text();
    if (name == TypeNameOf(vehicle)) return nullptr;
    // If two types have the same translated name, the first one is taken.
    for (const engine::SceneObject* type : m_Templates)
        if (TypeNameOf(*type) == name) return type;
    // Reached if the caption matches no template, for instance when it is still in the previous
    // language.
    engine::LogWarning("Cannot find " + std::string(m_Kind) + " prefab with display name " + name);
    return nullptr;
}

void VehicleTypeList::Replace(engine::SceneObject& oldVehicle, engine::SceneObject& newVehicle) {
    // The timelines must point to the new vehicle before the old one is discarded.
    EventTimelines::UpdateGameObjectReferences(oldVehicle, newVehicle);
    oldVehicle.Discard();
    SandboxSelectionSet::ForceSelection(newVehicle.Get<SandboxItem>());
    // Finds the icon by its source object, so it depends on the update of the timelines above.
    EventEditor::SelectIconMatchingGameObject(newVehicle);
}
