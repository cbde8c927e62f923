#pragma once

#include <cstdint>
#include <memory>

#include "engine/scene/Component.h"

namespace KeloPhysics {
struct SurfaceMaterial;
}

namespace KeloPhysics::Scene {

// For developers: shows a disc at each child of its object. The simulation ignores it. No scene
// contains it at present.
class CircleCollider : public engine::Component {
    FIELDS(CircleCollider)
    float radius = 0.0f;
    std::shared_ptr<const SurfaceMaterial> physicsMaterial;
    int32_t collisionGroup = 0;
    int32_t collisionLayer = 0;

    void DrawGizmos() const;
};

}  // namespace KeloPhysics::Scene
