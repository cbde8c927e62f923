#include "physics/OneAxisSweepAndPrune.h"

#include <algorithm>
#include <cmath>

#include "foundation/Vec2Short.h"
#include "physics/CollisionFilter.h"
#include "physics/ShapeHandle.h"

namespace KeloPhysics {

using Common::Math::Vec2Short;
using Kelo::Physics::ShapeHandle;

namespace {

constexpr int MaxStep = 32767;

// Where a box ends on the x axis: the place, begin markers before end markers of the same place, then the
// shape's index. So the order of the markers never depends on how they are sorted.
uint32_t Marker(int place, bool isEnd, int shapeIndex) {
    return uint32_t(place + MaxStep + 1) << 16 | uint32_t(isEnd) << 15 | uint32_t(shapeIndex);
}
bool IsEnd(uint32_t marker) {
    return marker >> 15 & 1;
}
int16_t ShapeIndexOf(uint32_t marker) {
    return int16_t(marker & 0x7FFF);
}

// The bounds of the world in whole steps. What lies outside is moved to its border.
struct Quantizer {
    float scale;
    float center;

    Quantizer(float min, float max) : scale(MaxStep / ((max - min) * 0.5f)), center((min + max) * 0.5f) {}
    int operator()(float value) const {
        return int(std::clamp(scale * (value - center), float(-MaxStep), float(MaxStep)));
    }
};

bool IsFinite(const Aabb& box) {
    return std::isfinite(box.min.x) && std::isfinite(box.min.y) && std::isfinite(box.max.x) &&
           std::isfinite(box.max.y);
}

Aabb SweptBox(const ShapeHandle& handle, float padding, float velocityToDisplacement) {
    Aabb box = handle.shape->GetAabb(handle.t2, padding);
    const Vec2 way = handle.fastLinearVel * velocityToDisplacement;
    (way.x < 0.0f ? box.min.x : box.max.x) += way.x;
    (way.y < 0.0f ? box.min.y : box.max.y) += way.y;
    return box;
}

}  // namespace

void OneAxisSweepAndPrune::FindPotentialPairs(const ShapeHandle* shapes, int numShapes,
                                              const CollisionFilter& filter,
                                              const Kelo::Math::Bounds2& bounds,
                                              FastList<int32_t>& potentialPairIndices,
                                              FastList<int32_t>& potentialPairIndices_WithTriggers,
                                              float velocityToDisplacement) {
    const Quantizer stepsX(bounds.min.x, bounds.max.x);
    const Quantizer stepsY(bounds.min.y, bounds.max.y);
    const float padding = std::max(collisionTolerance * 0.5f, 0.55f / stepsX.scale);

    aabbs.resize(std::max(aabbs.size(), size_t(numShapes)));
    markers.clear();
    for (int i = 0; i < numShapes; ++i) {
        const ShapeHandle& handle = shapes[i];
        if (!handle.shape || handle.layer == Layer::CollideNothing) continue;
        const Aabb box = SweptBox(handle, padding, velocityToDisplacement);
        if (!IsFinite(box)) continue;  // a body that exploded waits for the end of the frame

        AabbInfo& info = aabbs[i];
        info.minY = int16_t(stepsY(box.min.y));
        info.maxY = int16_t(stepsY(box.max.y));
        info.collisionGroup = handle.collisionGroup;
        info.layer = handle.layer;
        info.isTrigger = handle.isTrigger;

        const int begin = std::min(stepsX(box.min.x), MaxStep - 1);
        const int end = std::max(stepsX(box.max.x), begin + 1);
        markers.push_back(Marker(begin, false, i));
        markers.push_back(Marker(end, true, i));
    }
    std::sort(markers.begin(), markers.end());

    FastList<AabbInfo>& open = overlappingAabbsCopy;
    open.Clear();
    open.Reserve(numShapes);
    for (uint32_t marker : markers) {
        const int16_t index = ShapeIndexOf(marker);
        if (IsEnd(marker)) {
            const int16_t gap = aabbs[index].overlapIdx;
            const int16_t movedIndex = open.RemoveAtAndSwap_Faster_Unchecked(gap).overlapIdx;
            aabbs[movedIndex].overlapIdx = gap;
            continue;
        }

        AabbInfo info = aabbs[index];
        for (const AabbInfo& other : open) {
            if (info.minY > other.maxY || other.minY > info.maxY) continue;
            if (info.collisionGroup == other.collisionGroup) continue;
            if (!filter.IsColliding(info.layer, other.layer)) continue;
            const auto [lower, higher] = std::minmax(index, other.overlapIdx);
            (info.isTrigger || other.isTrigger ? potentialPairIndices_WithTriggers : potentialPairIndices)
                .Add(Vec2Short{lower, higher}.key());
        }
        aabbs[index].overlapIdx = int16_t(open.Count());
        info.overlapIdx = index;
        open.Add(info);
    }
}

}  // namespace KeloPhysics
