#pragma once

#include "dev/drawing/Gizmo.h"

namespace engine {
class PolygonCollider2D;
}

// Draws the convex pieces into which ConvexDecomposer cuts the outline on the same object.
class ConvexDecomposerTester : public Gizmo {
    FIELDS(ConvexDecomposerTester)
    engine::Ref<engine::PolygonCollider2D> col;
    bool show = false;

    void Started() override;
    void OnDrawGizmos() override;
};
