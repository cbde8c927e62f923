#pragma once

#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

// Keeps an object at a fixed offset from another one. No panel contains it at present.
class KeepOffsetFromTarget : public engine::Component {
    FIELDS(KeepOffsetFromTarget)
    engine::Ref<engine::SceneObject> target;
    bool autoInitializeOffset = false;  // use the offset that the two objects have at the start
    engine::Vector3 offsetFromTarget;

    void Started() override;
    void LateUpdate() override;
};
