#pragma once

#include "dev/drawing/Gizmo.h"
#include "dev/geometry/PlacedSegment.h"

namespace KeloPhysics::Test::Visual {

// Draws two segments, in red while they cross, and in blue the direction in which a contact would push them
// apart.
class SeparatingNormalOnSegmentsTest : public Gizmo {
    FIELDS(SeparatingNormalOnSegmentsTest)
    PlacedSegment::Ends segmentA, segmentB;

    struct Separation {
        Kelo::Math::Vec2 point;  // on the first segment
        Kelo::Math::Vec2 normal;
        float distance = 0.0f;
    };
    std::optional<Separation> TestSeparatingNormal() const;
    void OnDrawGizmos() override;
};

}  // namespace KeloPhysics::Test::Visual
