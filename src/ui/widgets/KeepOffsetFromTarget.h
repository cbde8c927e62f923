#pragma once

#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

// Follows another object at a fixed distance.
class KeepOffsetFromTarget : public engine::Component {
    FIELDS(KeepOffsetFromTarget)
    engine::Ref<engine::SceneObject> target;
    bool autoInitializeOffset = false;  // the distance at the start
    engine::Vector3 offsetFromTarget;

    void Started() override;
    void LateUpdate() override;
};
