#include "physics/math/shapes/PolygonUtil.h"

#include <algorithm>

namespace Kelo::Geometry {

using Math::Vec2;

namespace {

constexpr float Tolerance = 0.01f;  // metres; corners and sides that are nearer count as touching

Segment Lengthened(const Segment& segment) {
    const Vec2 step = Tolerance * segment.direction();
    return {segment.v0 - step, segment.v1 + step};
}

bool AreEndsOnOppositeSides(const Segment& segment, const Segment& line) {
    const Vec2 normal = line.normal();
    return Dot(normal, segment.v0 - line.v0) * Dot(normal, segment.v1 - line.v0) < 0.0f;
}

// Calls test(side, k) for each side and each vertex k, until a test answers true. Leaves out the two ends of
// the side and the vertex before them, because sides that share a corner always touch.
template <class Test>
bool AnySide(std::span<const Vec2> outline, Test test) {
    const size_t count = outline.size();
    for (size_t i = 0; i < count; ++i) {
        const Segment side{outline[(i + count - 1) % count], outline[i]};
        for (size_t step = 1; step + 3 <= count; ++step)
            if (test(side, (i + step) % count)) return true;
    }
    return false;
}

}  // namespace

namespace PolygonUtil {

std::vector<Vec2> PolygonFromVerts(std::span<const engine::Vector2> verts) {
    return {verts.begin(), verts.end()};
}

bool AreVertsFormingAValidPolygon(std::span<const engine::Vector2> verts) {
    return IsValid(PolygonFromVerts(verts));
}

bool IsValid(std::span<const Vec2> outline) {
    std::vector<Vec2> verts(outline.begin(), outline.end());
    RemoveDuplicatedVertices(verts, Tolerance);
    return verts.size() >= 3 && !IsSelfIntersecting(verts) && !IsAnyVertexWithinDistanceOfAnySegment(verts);
}

int RemoveDuplicatedVertices(std::vector<Vec2>& verts, float tolerance) {
    const size_t before = verts.size();
    if (before == 0) return 0;
    Vec2 reference = verts[0];
    for (size_t i = before - 1; i > 0; --i) {
        if (DistanceSqr(reference, verts[i]) < tolerance * tolerance)
            verts.erase(verts.begin() + i);
        else
            reference = verts[i];
    }
    return static_cast<int>(before - verts.size());
}

bool IsSelfIntersecting(std::span<const Vec2> outline) {
    return AnySide(outline, [&](const Segment& side, size_t k) {
        const Segment other{outline[k], outline[(k + 1) % outline.size()]};
        return SegmentUtil::AreNonZeroSegmentsIntersecting_OrNearlyIntersecting(side, other);
    });
}

bool IsAnyVertexWithinDistanceOfAnySegment(std::span<const Vec2> outline) {
    return AnySide(outline, [&](const Segment& side, size_t k) {
        return SegmentUtil::IsVertexWithinDistanceOfANonZeroSegment(side, outline[k], Tolerance);
    });
}

// The first chunk begins at the side between the last and the first vertex. Chunks then take vertices from
// the front and from the back of the outline by turns. Each shares a diagonal with the chunk before it, so
// both ends of every diagonal count twice in `total`, and each keeps the winding of the outline.
int SubdivideConvexShapeVertices(std::span<const Vec2> vertsToSplit, int maxSize,
                                 std::vector<std::vector<Vec2>>& newChunksOut) {
    const int count = static_cast<int>(vertsToSplit.size());
    if (count <= maxSize || maxSize < 3) return 0;
    const int chunks = (count - maxSize - 1) / (maxSize - 2) + 2;
    const int total = count + 2 * (chunks - 1);

    int front = 0;
    int back = count - 1;
    for (int i = 0; i < chunks; ++i) {
        const int inner = total / chunks + (i < total % chunks ? 1 : 0) - 2;
        std::vector<Vec2>& chunk = newChunksOut.emplace_back();
        if (i % 2 == 0) {
            chunk.push_back(vertsToSplit[back]);
            chunk.insert(chunk.end(), &vertsToSplit[front], &vertsToSplit[front] + inner + 1);
            front += inner;
        } else {
            chunk.assign(&vertsToSplit[back] - inner, &vertsToSplit[back] + 1);
            chunk.push_back(vertsToSplit[front]);
            back -= inner;
        }
    }
    return chunks;
}

void SubdivideConvexShapeVertices_ForMultipleShapes(std::vector<std::vector<Vec2>>& vertLists, int maxSize) {
    std::vector<std::vector<Vec2>> chunks;
    std::erase_if(vertLists, [&](const std::vector<Vec2>& verts) {
        return SubdivideConvexShapeVertices(verts, maxSize, chunks) > 0;
    });
    std::move(chunks.begin(), chunks.end(), std::back_inserter(vertLists));
}

}  // namespace PolygonUtil

namespace SegmentUtil {

bool AreNonZeroSegmentsIntersecting_OrNearlyIntersecting(const Segment& segA, const Segment& segB) {
    const Segment a = Lengthened(segA);
    const Segment b = Lengthened(segB);
    return AreEndsOnOppositeSides(a, b) && AreEndsOnOppositeSides(b, a);
}

bool IsVertexWithinDistanceOfANonZeroSegment(const Segment& segment, Vec2 v, float tolerance) {
    const float length = Distance(segment.v0, segment.v1);
    const Vec2 direction = segment.direction();
    const float along = Dot(v - segment.v0, direction);
    const float across = Cross(direction, v - segment.v0);
    return along > -tolerance && along < length + tolerance && across >= -tolerance && across < tolerance;
}

}  // namespace SegmentUtil
}  // namespace Kelo::Geometry
