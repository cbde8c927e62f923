#pragma once

#include <vector>

#include "dev/drawing/Gizmo.h"

namespace Kelo::Physics::Gameplay {
class TriggerComponent;
}

namespace KeloPhysics {

// The closest points of each two of these shapes, and the normal at the first.
class PolygonClosestPointTest : public Gizmo {
    FIELDS(PolygonClosestPointTest)
    std::vector<engine::Ref<Kelo::Physics::Gameplay::TriggerComponent>> customShapes;

    void DrawContactPoints() const;
    void OnDrawGizmos() override { DrawContactPoints(); }
};

}  // namespace KeloPhysics
