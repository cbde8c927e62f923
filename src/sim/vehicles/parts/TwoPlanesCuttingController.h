#pragma once

#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

namespace engine {
class MeshRenderer;
}

// Lets a mesh be seen only between two planes, so that a boat comes and goes where the landscape ends.
class TwoPlanesCuttingController : public engine::Component {
    FIELDS(TwoPlanesCuttingController)

    engine::Ref<engine::SceneObject> plane1, plane2;  // without them, far in front and far behind
    engine::Ref<engine::MeshRenderer> rend;           // left out: that of its own object
    engine::Vector3 normal1, position1, normal2, position2;

    void Started() override { UpdateShaderProperties(); }
    void UpdateShaderProperties();
    void SetPresence(float presence);  // less than 1 lets all of it fade
};
