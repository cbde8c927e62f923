#pragma once

#include <vector>

#include "engine/scene/Component.h"

// Each target takes the pose of the source with the same number, and faces the same way.
class UpdateVisualCar : public engine::Component {
    FIELDS(UpdateVisualCar)

    std::vector<engine::Ref<engine::SceneObject>> sources, targets;

    void LateUpdate() override;
};
