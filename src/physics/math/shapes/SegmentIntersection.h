#pragma once

#include "physics/math/shapes/Segment.h"

// Whether two segments cross, without their radii. Those that only touch don't.
namespace KeloPhysics::SegmentIntersection {

// B is given by its ends in A's frame.
inline bool Overlap(const Segment& segmentA, Vec2 vertB0InA, Vec2 vertB1InA) {
    if (vertB0InA.y * vertB1InA.y >= 0.0f) return false;
    const float t = vertB0InA.y / (vertB0InA.y - vertB1InA.y);
    const float x = vertB1InA.x * t + vertB0InA.x * (1.0f - t);
    return -segmentA.halfLengthX < x && x < segmentA.halfLengthX;
}

inline bool Overlap(const Segment& segmentA, const Transform2& tA, const Segment& segmentB,
                    const Transform2& tB) {
    const Vec2 center = tA.InvMul(tB.position);
    const Vec2 half = tA.rotation.InvMul(tB.right() * segmentB.halfLengthX);
    return Overlap(segmentA, center - half, center + half);
}

}  // namespace KeloPhysics::SegmentIntersection
