#pragma once

#include "dev/drawing/Gizmo.h"
#include "dev/geometry/PlacedSegment.h"

namespace KeloPhysics::Test::Visual {

// Draws two segments, in red while they cross and otherwise in green.
class SegmentOverlapTest : public Gizmo {
    FIELDS(SegmentOverlapTest)
    PlacedSegment::Ends segmentA, segmentB;

    bool TestOverlap() const;
    void OnDrawGizmos() override;
};

}  // namespace KeloPhysics::Test::Visual
