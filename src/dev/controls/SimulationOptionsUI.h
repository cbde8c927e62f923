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

// Panel that changes the solver and the merging of split joints while a scene runs. The world uses a copy of
// the shipped settings, so the changes aren't kept.
class SimulationOptionsUI : public engine::Component {
    FIELDS(SimulationOptionsUI)
    engine::Ref<engine::Toggle> visualizeContactEventsToggle, useEarlyMergeToggle;
    engine::Ref<engine::Slider> minProgressForEarlyMerge, maxDistanceForEarlyMerge;
    engine::Ref<engine::Label> minProgressValueLabel, maxDistanceValueLabel;
    engine::Ref<engine::Toggle> superRigidSolverToggle, usePerLengthMassToggle;
    bool opensAtStart = false;  // otherwise the children are hidden, and whoever shows them has to call Init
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
