#pragma once

#include "dev/drawing/Gizmo.h"

namespace KeloPhysics {

// The closest points of two segments: exact in red, and in green as contacts find them. A blue square says
// that the green line stands upright on that segment.
class SegmentCollisionTest : public Gizmo {
    FIELDS(SegmentCollisionTest)
    engine::Ref<engine::SceneObject> start0, end0, start1, end1;

    void OnDrawGizmos() override;
};

}  // namespace KeloPhysics
