#pragma once

#include <array>

#include "engine/core/Assert.h"
#include "physics/math/shapes/Feature.h"
#include "physics/math/shapes/PolygonView.h"

namespace Kelo::Collide {

// The working data of one pair of polygons, all of it in A's frame. aTb converts from B's frame to A's, as
// wTa does from A's frame to the world.
struct PolygonCollisionProcess {
    Transform2 aTb;
    const Vec2* vA;
    std::array<Vec2, PolygonShape::MaxNumVertices> vB;
    const float* invLengthsA;
    const float* invLengthsB;
    float radiusA;
    float radiusB;
    int vA_Count;
    int vB_Count;

    PolygonCollisionProcess(const PolygonView& polyA, const Transform2& wTa, const PolygonView& polyB,
                            const Transform2& wTb)
        : aTb(wTa.InvMul(wTb)),
          vA(polyA.verts),
          invLengthsA(polyA.invLengths),
          invLengthsB(polyB.invLengths),
          radiusA(polyA.radius),
          radiusB(polyB.radius),
          vA_Count(polyA.count),
          vB_Count(polyB.count) {
        ASSERT(vA_Count > 0 && vB_Count > 0 && vB_Count <= PolygonShape::MaxNumVertices);
        for (int i = 0; i < vB_Count; ++i) vB[i] = aTb * polyB.verts[i];
    }
};

// Where two rounded polygons are closest, or how deep they overlap.
struct ClosestPointProcess {
    Vec2 pointInLocalA;   // on A's surface, in A's frame
    Vec2 pointInLocalB;   // on B's surface, in B's frame
    Vec2 normalInLocalA;  // from A to B
    float distance = 0.0f;
    KeloPhysics::Feature feature;
};

}  // namespace Kelo::Collide
