#pragma once

#include <span>
#include <vector>

#include "physics/math/Vec2.h"

namespace Kelo::Geometry {

struct Segment {
    Math::Vec2 v0;
    Math::Vec2 v1;

    Math::Vec2 direction() const { return (v1 - v0) / (Distance(v0, v1) + Zv::Mathf::MinDenominator); }
    Math::Vec2 normal() const { return direction().rotated90(); }
};

// Closed outlines: the last vertex is joined to the first.
namespace PolygonUtil {

std::vector<Math::Vec2> PolygonFromVerts(std::span<const engine::Vector2> verts);

// Whether the outline can be a level object's shape: three distinct corners, no crossing, no corner on
// another side.
bool IsValid(std::span<const Math::Vec2> outline);
bool AreVertsFormingAValidPolygon(std::span<const engine::Vector2> verts);

int RemoveDuplicatedVertices(std::vector<Math::Vec2>& verts, float tolerance);
bool IsSelfIntersecting(std::span<const Math::Vec2> outline);
bool IsAnyVertexWithinDistanceOfAnySegment(std::span<const Math::Vec2> outline);

// Cuts a convex outline into chunks of no more than `maxSize` vertices and adds them to the list. Returns the
// number of chunks, or 0 if the outline doesn't have to be cut.
int SubdivideConvexShapeVertices(std::span<const Math::Vec2> vertsToSplit, int maxSize,
                                 std::vector<std::vector<Math::Vec2>>& newChunksOut);
// Does the same for a list of outlines, in place. The chunks of outlines that were cut come last in the list.
void SubdivideConvexShapeVertices_ForMultipleShapes(std::vector<std::vector<Math::Vec2>>& vertLists,
                                                    int maxSize);

}  // namespace PolygonUtil

namespace SegmentUtil {

// Makes both segments a little longer before it compares them. Segments on one line do not intersect.
bool AreNonZeroSegmentsIntersecting_OrNearlyIntersecting(const Segment& segA, const Segment& segB);
bool IsVertexWithinDistanceOfANonZeroSegment(const Segment& segment, Math::Vec2 v, float tolerance);

}  // namespace SegmentUtil
}  // namespace Kelo::Geometry
