/*
 * Measures how far apart two convex polygons with radii are, or how deep they overlap, by testing
 * the sides of each against the vertices of the other. CalcClosestPoint runs the whole chain:
 * CalcClosestFeature_Faster searches A's sides and then B's, and the winning feature goes with its
 * separation to CalcClosestPoint_FromEdgeFeature, which derives surface points and a normal. The
 * work is done in A's frame, where the process already holds B's vertices; the point on B is
 * converted back at the end. The search leaves the radii out, and the later steps subtract them.
 * Overlap is a separate yes-or-no test.
 */
#include "physics/math/shapes/PolygonIntersection.h"

#include <limits>

#include "engine/math/Numbers.h"

namespace Kelo::Collide::PolygonIntersection {

namespace {

using Zv::Mathf::Epsilon;
using Zv::Mathf::Epsilon2;

// Sides whose separations differ by less count as equal, so that resting shapes don't flicker between them.
constexpr float LargeCollisionEpsilon = 1e-5f;

// The best side so far, carried from the search over A's sides into the one over B's. The infinite
// start values let the first side that has a length win.
struct ClosestSide {
    float separation = -std::numeric_limits<float>::infinity();
    float offsetSquared = std::numeric_limits<float>::infinity();
    Feature feature;
};

// Looks for the side that has the other polygon farthest in front of it. The normals aren't normalized, which
// saves square roots. Where vertices or sides are equally good, the vertex nearest to the middle of a side
// wins: it stays the best when the shapes move a little.
void FindCloserSide(Feature::Type type, const Vec2* verts, const float* invLengths, int vertCount,
                    const Vec2* other, int otherCount, ClosestSide& best) {
    if (vertCount < 2) return;
    for (int end = 0, start = vertCount - 1; end < vertCount; start = end++) {
        const float invLength = invLengths[end];
        if (invLength == 0.0f) continue;  // two vertices in one place face nowhere
        const Vec2 direction = verts[end] - verts[start];
        const Vec2 normal = direction.rotated90();
        const Vec2 middle = (verts[start] + verts[end]) * 0.5f;
        const float tolerance = Epsilon * invLength;
        // The position along the side as a fraction of its length: 0 in the middle, -0.5 and 0.5
        // at the ends. For a side from (0, 0) to (4, 0) and a vertex at (3, 1) it is 1 * 4 / 16 =
        // 0.25.
        const auto offsetOf = [&](Vec2 vertex) {
            return Dot(vertex - middle, direction) * invLength * invLength;
        };

        // The normal points out of the polygon, so the vertex with the smallest product reaches
        // farthest towards this side or through it.
        int deepest = 0;
        float depth = Dot(normal, other[0]);
        float offset = offsetOf(other[0]);
        for (int i = 1; i < otherCount; ++i) {
            const float candidate = Dot(normal, other[i]);
            if (!(candidate < depth + tolerance)) continue;
            const float candidateOffset = offsetOf(other[i]);
            const bool isDeeper = candidate < depth - tolerance;
            if (!isDeeper && !(candidateOffset * candidateOffset < offset * offset)) continue;
            deepest = i;
            offset = candidateOffset;
            // A tie changes the vertex but not the depth, so a row of nearly equal vertices can't
            // shift the reference step by step.
            if (isDeeper) depth = candidate;
        }

        // The normal is as long as the side, so the products are too large by that factor. With
        // the side and vertex above, the normal is (0, 4), the depth 4 and the separation (4 - 0)
        // * 0.25 = 1.
        const float separation = (depth - Dot(normal, verts[end])) * invLength;
        const float offsetSquared = offset * offset;
        // A clearly larger separation wins outright; otherwise the side may be worse by less than
        // the epsilon if its vertex is nearer to the middle. Equal offsets leave the earlier side
        // in place, which favours A.
        if (separation > best.separation + LargeCollisionEpsilon ||
            (best.separation < separation + LargeCollisionEpsilon && offsetSquared < best.offsetSquared)) {
            const auto from = uint8_t(start), to = uint8_t(end), vertex = uint8_t(deepest);
            const bool isSideOfA = type == Feature::Type::EdgePoint;
            best = {separation, offsetSquared,
                    isSideOfA ? Feature{type, from, to, vertex} : Feature{type, vertex, from, to}};
        }
    }
}

// Centres 3 apart with radii of 1 leave a distance of 1. Where the centres coincide, the small
// addend prevents a division by zero: the normal is then zero, and the distance is minus the sum
// of the radii.
ClosestPointProcess CalcClosestPoint_TwoCircles(Feature f, const PolygonCollisionProcess& process) {
    const Vec2 centerA = process.vA[f.vert0];
    const Vec2 centerB = process.vB[f.vert1];
    const Vec2 delta = centerB - centerA;
    const float distance = delta.magnitude();
    const Vec2 normal = delta / (distance + Epsilon2);
    ClosestPointProcess closest;
    closest.pointInLocalA = centerA + normal * process.radiusA;
    closest.pointInLocalB = process.aTb.InvMul(centerB - normal * process.radiusB);
    closest.normalInLocalA = normal;
    closest.distance = distance - process.radiusA - process.radiusB;
    closest.feature = f;
    return closest;
}

// Returns how far the point is in front of the side (negative behind it), or, beyond an end of the side, from
// that corner. `normal` becomes the direction in which this was measured.
float DistanceToSide(Vec2 start, Vec2 end, float invLength, Vec2 point, Vec2& normal) {
    const Vec2 direction = end - start;
    const float t = Dot(direction, point - start) / (direction.sqrMagnitude() + Zv::Mathf::MinDenominator);
    const float onSide = engine::Clamp01(t);
    const Vec2 delta = point - (start + direction * onSide);
    const float distance = delta.magnitude();
    // Almost on the corner, the direction to it would be mostly rounding error, so the side's own
    // normal is used there.
    if (onSide != t && distance > Epsilon) {
        normal = delta / distance;
        return distance;
    }
    normal = direction.rotated90() * invLength;
    return Dot(normal, point - end);
}

// A side whose line has all of the other polygon in front of it keeps them apart.
bool HasSeparatingSide(const Vec2* verts, int vertCount, const Vec2* other, int otherCount, bool& hasSides) {
    if (vertCount < 2) return false;
    for (int end = 0, start = vertCount - 1; end < vertCount; start = end++) {
        const Vec2 normal = (verts[end] - verts[start]).rotated90();
        // A zero normal would give 0 >= 0 for every vertex and report a separation that isn't
        // there.
        if (normal == Vec2::zero) continue;
        // Set but not cleared here, so that one flag serves the calls for both polygons.
        hasSides = true;
        const float height = Dot(normal, verts[end]);
        int inFront = 0;
        while (inFront < otherCount && Dot(normal, other[inFront]) >= height) ++inFront;
        if (inFront == otherCount) return true;
    }
    return false;
}

}  // namespace

// Both searches share `best`, so the sides of A and B compete. When the polygons overlap, every
// separation is negative, and the largest belongs to the side through which the shortest push
// parts them.
Feature CalcClosestFeature_Faster(const PolygonCollisionProcess& process, float& signedDistance) {
    ClosestSide best;
    const Vec2* vB = process.vB.data();
    FindCloserSide(Feature::Type::EdgePoint, process.vA, process.invLengthsA, process.vA_Count, vB,
                   process.vB_Count, best);
    FindCloserSide(Feature::Type::PointEdge, vB, process.invLengthsB, process.vB_Count, process.vA,
                   process.vA_Count, best);
    // Two discs have no sides. For them, the feature is still PointPoint, and this isn't their distance.
    signedDistance = best.separation;
    return best.feature;
}

ClosestPointProcess CalcClosestPoint(const PolygonCollisionProcess& process) {
    float separation = 0.0f;
    const Feature feature = CalcClosestFeature_Faster(process, separation);
    return CalcClosestPoint_FromEdgeFeature(feature, separation, process);
}

// For A's side from (0, 0) to (4, 0) and B's vertex (7, 4), t is 28 / 16 = 1.75 and is clamped to
// 1. The nearest point is the corner (4, 0), so the distance is 5 instead of the separation of 4,
// and the normal is (0.6, 0.8).
ClosestPointProcess CalcClosestPoint_FromEdgeFeature(Feature f, float separation,
                                                     const PolygonCollisionProcess& process) {
    if (f.type == Feature::Type::PointPoint) return CalcClosestPoint_TwoCircles(f, process);
    const bool isSideOfA = f.type == Feature::Type::EdgePoint;
    const Vec2 start = isSideOfA ? process.vA[f.vert0] : process.vB[f.vert1];
    const Vec2 end = isSideOfA ? process.vA[f.vert1] : process.vB[f.vert2];
    const Vec2 point = isSideOfA ? process.vB[f.vert2] : process.vA[f.vert0];
    // An inverse length is stored with the vertex at which its side ends, hence the second index
    // of the side.
    const float invLength = isSideOfA ? process.invLengthsA[f.vert1] : process.invLengthsB[f.vert2];

    const Vec2 direction = end - start;
    const float t = Dot(direction, point - start) / (direction.sqrMagnitude() + 1e-24f);
    const float onSide = engine::Clamp01(t);
    const Vec2 pointOnSide = start + direction * onSide;
    const Vec2 delta = point - pointOnSide;

    // These values stay when the shapes overlap. The length of delta can't be negative and would
    // turn a depth into a gap.
    Vec2 normal = direction.rotated90() * invLength;
    float distance = separation;
    // A point beyond an end of the side is nearest to that corner, unless the shapes overlap.
    const bool isBeyondEnd = onSide != t && separation >= -Epsilon;
    if (isBeyondEnd && delta.sqrMagnitude() > Epsilon2) {
        distance = delta.magnitude();
        normal = delta / distance;
    }

    ClosestPointProcess closest;
    // So far the normal points away from the side. For a side of B that is towards A, so it is
    // turned round before the radii are applied.
    if (!isSideOfA) normal = -normal;
    closest.pointInLocalA = (isSideOfA ? pointOnSide : point) + normal * process.radiusA;
    closest.pointInLocalB = process.aTb.InvMul((isSideOfA ? point : pointOnSide) - normal * process.radiusB);
    closest.normalInLocalA = normal;
    closest.distance = distance - (process.radiusA + process.radiusB);
    closest.feature = f;
    return closest;
}

// Measures at the given feature without searching for a better one, so this is the distance of the
// shapes only while that feature is still the closest.
float CalcFeatureDistance(Feature f, const PolygonCollisionProcess& process, Vec2& normal) {
    float distance = 0.0f;
    switch (f.type) {
        case Feature::Type::EdgePoint:
            distance = DistanceToSide(process.vA[f.vert0], process.vA[f.vert1], process.invLengthsA[f.vert1],
                                      process.vB[f.vert2], normal);
            break;
        case Feature::Type::PointEdge:
            distance = DistanceToSide(process.vB[f.vert1], process.vB[f.vert2], process.invLengthsB[f.vert2],
                                      process.vA[f.vert0], normal);
            normal = -normal;
            break;
        case Feature::Type::PointPoint: {
            const Vec2 delta = process.vB[f.vert1] - process.vA[f.vert0];
            distance = delta.magnitude();
            normal = delta / (distance + Epsilon2);
            break;
        }
    }
    return distance - process.radiusA - process.radiusB;
}

// The result is as long as the side, or as the gap between the two vertices. Unlike
// CalcFeatureDistance, it keeps to the side's normal even where the vertex lies beyond an end.
Vec2 FeatureNormal_NotNormalized(Feature f, const PolygonCollisionProcess& process) {
    switch (f.type) {
        case Feature::Type::EdgePoint:
            return (process.vA[f.vert1] - process.vA[f.vert0]).rotated90();
        case Feature::Type::PointEdge:
            return -(process.vB[f.vert2] - process.vB[f.vert1]).rotated90();
        case Feature::Type::PointPoint:
            return process.vB[f.vert1] - process.vA[f.vert0];
    }
    return {};
}

// Convex polygons that are apart can be parted along a side of one of them, so trying the sides of
// both is enough.
bool Overlap(const PolygonView& polygonA, const Transform2& wTa, const PolygonView& polygonB,
             const Transform2& wTb) {
    const PolygonCollisionProcess process(polygonA, wTa, polygonB, wTb);
    const Vec2* vB = process.vB.data();
    bool hasSides = false;
    if (HasSeparatingSide(process.vA, process.vA_Count, vB, process.vB_Count, hasSides)) return false;
    if (HasSeparatingSide(vB, process.vB_Count, process.vA, process.vA_Count, hasSides)) return false;
    return hasSides;  // points alone never overlap
}

}  // namespace Kelo::Collide::PolygonIntersection
