#pragma once

#include <vector>

#include "dev/drawing/Gizmo.h"

namespace Kelo::Physics::Gameplay {
class TriggerComponent;
}

namespace KeloPhysics {

// Draws the closest points of every two of the given shapes, and the normal at the first point.
class PolygonClosestPointTest : public Gizmo {
    FIELDS(PolygonClosestPointTest)
    std::vector<engine::Ref<Kelo::Physics::Gameplay::TriggerComponent>> customShapes;

    void DrawContactPoints() const;
    void OnDrawGizmos() override { DrawContactPoints(); }
};

}  // namespace KeloPhysics
