#pragma once

#include <string_view>
#include <vector>

#include "engine/scene/Ref.h"

namespace engine {
class DropDown;
class SceneObject;
}  // namespace engine

// The drop-down list that replaces a vehicle by one of another type. Used for road vehicles as well as for
// ships and aircraft. Types are identified by their translated names.
class VehicleTypeList {
  public:
    using Templates = std::vector<engine::Ref<engine::SceneObject>>;

    VehicleTypeList(engine::DropDown& dropDown, const Templates& templates, std::string_view kind)
        : m_DropDown(dropDown), m_Templates(templates), m_Kind(kind) {}

    void Populate() const;
    void Show(const engine::SceneObject& vehicle) const;
    void PopulateAndShow(const engine::SceneObject& vehicle) const;
    bool HasScrollFocus() const;
    // Returns the chosen template, or null if the vehicle already is of that type.
    const engine::SceneObject* ChosenInsteadOf(const engine::SceneObject& vehicle) const;

    // The new vehicle replaces the old one in the timelines and in the selection.
    static void Replace(engine::SceneObject& oldVehicle, engine::SceneObject& newVehicle);

  private:
    engine::DropDown& m_DropDown;
    const Templates& m_Templates;
    std::string_view m_Kind;  // used in log messages
};
