#pragma once

#include "dev/drawing/Gizmo.h"

namespace KeloPhysics {

// Draws the closest points of two segments: the exact ones in red, and in green those that the contact code
// finds. A blue square marks each end at which the green line is perpendicular to the segment.
class SegmentCollisionTest : public Gizmo {
    FIELDS(SegmentCollisionTest)
    engine::Ref<engine::SceneObject> start0, end0, start1, end1;

    void OnDrawGizmos() override;
};

}  // namespace KeloPhysics
