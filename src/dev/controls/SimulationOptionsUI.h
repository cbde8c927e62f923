#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Label;
class Slider;
class Toggle;
}  // namespace engine
namespace KeloPhysics {
class World;
}

namespace Kelo::UI {

// Changes the solver, and how split joints meet again, while a scene runs. The world steps by a copy of the
// shipped settings, so nothing of it lasts.
class SimulationOptionsUI : public engine::Component {
    FIELDS(SimulationOptionsUI)
    engine::Ref<engine::Toggle> visualizeContactEventsToggle, useEarlyMergeToggle;
    engine::Ref<engine::Slider> minProgressForEarlyMerge, maxDistanceForEarlyMerge;
    engine::Ref<engine::Label> minProgressValueLabel, maxDistanceValueLabel;
    engine::Ref<engine::Toggle> superRigidSolverToggle, usePerLengthMassToggle;
    bool opensAtStart = false;  // else its children are hidden, and Init is left to who shows them
    engine::Ref<KeloPhysics::World> world;

    void Started() override;
    void Enabled() override;
    void Disabled() override;

    void Init();
    bool isInitialized() const { return world.Get() != nullptr; }

    void OnVisualizeContactEventsChanged(bool isOn);
    void OnUseEarlyMergeChanged(bool isOn);
    void OnMinProgressChanged(float value);
    void OnMaxDistanceChanged(float value);
    void OnSuperRigidSolverChanged(bool isOn);
    void OnUsePerLengthMassChanged(bool isOn);
};

}  // namespace Kelo::UI
