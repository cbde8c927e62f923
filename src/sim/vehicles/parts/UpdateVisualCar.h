#pragma once

#include <vector>

#include "engine/scene/Component.h"

// Lets each object in `targets` follow the one with the same index in `sources`, and face the same way. No
// vehicle has it at present; VehicleSyncTarget does this.
class UpdateVisualCar : public engine::Component {
    FIELDS(UpdateVisualCar)

    std::vector<engine::Ref<engine::SceneObject>> sources, targets;

    void LateUpdate() override;
};
