#pragma once

#include "dev/drawing/Gizmo.h"

namespace engine {
class PolygonCollider2D;
}

// The convex pieces that the outline on its object is cut into.
class ConvexDecomposerTester : public Gizmo {
    FIELDS(ConvexDecomposerTester)
    engine::Ref<engine::PolygonCollider2D> col;
    bool show = false;

    void Started() override;
    void OnDrawGizmos() override;
};
