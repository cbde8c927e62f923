#pragma once

#include <string_view>
#include <vector>

#include "engine/scene/Ref.h"

namespace engine {
class DropDown;
class SceneObject;
}  // namespace engine

// The dropdown that replaces the selected vehicle, ship or aircraft by one of another type. Types are
// identified by the translated names in the list.
class VehicleTypeList {
  public:
    using Templates = std::vector<engine::Ref<engine::SceneObject>>;

    VehicleTypeList(engine::DropDown& dropDown, const Templates& templates, std::string_view kind)
        : m_DropDown(dropDown), m_Templates(templates), m_Kind(kind) {}

    void Populate() const;
    void Show(const engine::SceneObject& vehicle) const;
    void PopulateAndShow(const engine::SceneObject& vehicle) const;
    bool HasScrollFocus() const;  // whether the mouse wheel scrolls the list, which then has to be open
    // The template that the player has chosen. Null if it is the vehicle's own type.
    const engine::SceneObject* FindChosenType(const engine::SceneObject& vehicle) const;

    // Replaces the old vehicle in the timelines and in the selection, and destroys it.
    static void Replace(engine::SceneObject& oldVehicle, engine::SceneObject& newVehicle);

  private:
    engine::DropDown& m_DropDown;
    const Templates& m_Templates;
    std::string_view m_Kind;  // for log messages
};
