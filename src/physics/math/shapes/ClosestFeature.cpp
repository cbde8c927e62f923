#include <cmath>
#include <limits>

#include "physics/math/shapes/PolygonIntersection.h"

namespace Kelo::Collide::PolygonIntersection {

namespace {

struct Candidate {
    float separation;
    // How far the vertex is from the middle of the side, along the side and in lengths of it.
    float offCenter = std::numeric_limits<float>::infinity();
    int vertex = 0;
};

// The vertex that is farthest behind the line of a side, or the least far in front of it.
Candidate DeepestVertex(Vec2 start, Vec2 direction, float invLength, const Vec2* other, int otherCount) {
    const Vec2 normal = direction.rotated90() * invLength;
    Candidate deepest{std::numeric_limits<float>::infinity()};
    for (int i = 0; i < otherCount; ++i) {
        const Vec2 fromStart = other[i] - start;
        const float height = Dot(normal, fromStart);
        const float offCenter = std::fabs(Dot(fromStart, direction) * invLength * invLength - 0.5f);
        if (height < deepest.separation || (height == deepest.separation && offCenter < deepest.offCenter))
            deepest = {height, offCenter, i};
    }
    return deepest;
}

}  // namespace

Feature CalcClosestFeature(const PolygonCollisionProcess& process, float& signedDistance) {
    Candidate best{-std::numeric_limits<float>::infinity()};
    Feature feature;
    const auto search = [&](bool isSideOfA, const Vec2* side, const float* invLengths, int sideCount,
                            const Vec2* other, int otherCount) {
        if (sideCount < 2) return;
        for (int end = 0, start = sideCount - 1; end < sideCount; start = end++) {
            if (invLengths[end] == 0.0f) continue;  // two vertices in one place face nowhere
            const Candidate found =
                DeepestVertex(side[start], side[end] - side[start], invLengths[end], other, otherCount);
            if (found.separation < best.separation ||
                (found.separation == best.separation && found.offCenter >= best.offCenter))
                continue;
            best = found;
            const auto from = uint8_t(start), to = uint8_t(end), vertex = uint8_t(found.vertex);
            feature = isSideOfA ? Feature{Feature::Type::EdgePoint, from, to, vertex}
                                : Feature{Feature::Type::PointEdge, vertex, from, to};
        }
    };
    const Vec2* vB = process.vB.data();
    search(true, process.vA, process.invLengthsA, process.vA_Count, vB, process.vB_Count);
    search(false, vB, process.invLengthsB, process.vB_Count, process.vA, process.vA_Count);
    signedDistance = best.separation;
    return feature;
}

}  // namespace Kelo::Collide::PolygonIntersection
