#pragma once

#include <string_view>
#include <vector>

#include "engine/scene/Ref.h"

namespace engine {
class DropDown;
class SceneObject;
}  // namespace engine

// The drop-down that swaps a vehicle, on the road or across it, for one of another type. Types are told apart
// by the names that the player reads.
class VehicleTypeList {
  public:
    using Templates = std::vector<engine::Ref<engine::SceneObject>>;

    VehicleTypeList(engine::DropDown& dropDown, const Templates& templates, std::string_view kind)
        : m_DropDown(dropDown), m_Templates(templates), m_Kind(kind) {}

    void Populate() const;
    void Show(const engine::SceneObject& vehicle) const;
    void PopulateAndShow(const engine::SceneObject& vehicle) const;
    bool HasScrollFocus() const;
    // The template that is shown. None when it is the vehicle's own.
    const engine::SceneObject* ChosenInsteadOf(const engine::SceneObject& vehicle) const;

    // The new one takes the old one's place in the timelines and in the selection.
    static void Replace(engine::SceneObject& oldVehicle, engine::SceneObject& newVehicle);

  private:
    engine::DropDown& m_DropDown;
    const Templates& m_Templates;
    std::string_view m_Kind;  // for the log
};
