#pragma once

#include <cstdint>
#include <memory>

#include "engine/scene/Component.h"

namespace KeloPhysics {
struct SurfaceMaterial;
}

namespace KeloPhysics::Scene {

// Marks discs on a drawing: one at each child of its object. The simulation takes no notice of them.
class CircleCollider : public engine::Component {
    FIELDS(CircleCollider)
    float radius = 0.0f;
    std::shared_ptr<const SurfaceMaterial> physicsMaterial;
    int32_t collisionGroup = 0;
    int32_t collisionLayer = 0;

    void DrawGizmos() const;  // queues its lines
};

}  // namespace KeloPhysics::Scene
