#pragma once

#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

namespace engine {
class MeshRenderer;
}

// Shows only the part of a mesh that is between two planes. So boats and aircraft appear and disappear at the
// edges of the landscape.
class TwoPlanesCuttingController : public engine::Component {
    FIELDS(TwoPlanesCuttingController)

    engine::Ref<engine::SceneObject> plane1, plane2;  // if null, the planes are too far away to cut anything
    engine::Ref<engine::MeshRenderer> rend;           // if the template sets none: that of this object
    engine::Vector3 normal1, position1, normal2, position2;

    void Started() override { UpdateShaderProperties(); }
    void UpdateShaderProperties();
    void SetPresence(float presence);  // below 1, the whole mesh fades
};
