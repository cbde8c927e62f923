#include "physics/collision/OneAxisSweepAndPrune.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/core/Assert.h"
#include "foundation/Vec2Short.h"
#include "physics/bodies/ShapeHandle.h"
#include "physics/collision/CollisionFilter.h"
#include "physics/math/shapes/Segment.h"
#include "physics/world/Definitions.h"

namespace KeloPhysics {

using Common::Math::Vec2Short;
using Kelo::Physics::ShapeHandle;

namespace {

constexpr int MaxUnits = 32767;
// Each pair costs the solver half a kilobyte. A hundred wrecks in one valley make a few thousand. Only a
// level that heaps hundreds of vehicles on one spot reaches this limit, and what exceeds it doesn't touch.
constexpr int MaxPairs = 1 << 16;
constexpr auto BridgeGroup = int16_t(CollisionGroup::Bridge);
constexpr auto FixedGroup = int16_t(CollisionGroup::Fixed);

bool IsCollidable(const ShapeHandle& handle) {
    return handle.shape && handle.layer != Layer::CollideNothing;
}
bool IsOfBridge(const ShapeHandle& handle) {
    return handle.collisionGroup == BridgeGroup;
}

// One number with the left border of a box in its upper half, and the shape's index in its lower half. So no
// two markers are equal, and their order doesn't depend on the sorting algorithm.
uint32_t Marker(int minX, int shapeIndex) {
    return uint32_t(minX + MaxUnits + 1) << 16 | uint32_t(shapeIndex);
}
int16_t ShapeIndexOf(uint32_t marker) {
    return int16_t(marker & 0x7FFF);
}

// Rounds coordinates to whole units, so that a box takes four 16-bit numbers. The bounds of the world are 2 *
// MaxUnits units wide. Rounding never changes which of two numbers is the larger one, so boxes that overlap
// still do. Coordinates outside the bounds move to their border.
struct Quantizer {
    float scale;
    float center;

    Quantizer(float min, float max) : scale(MaxUnits / ((max - min) * 0.5f)), center((min + max) * 0.5f) {}
    int operator()(float value) const {
        return int(std::clamp(scale * (value - center), float(-MaxUnits), float(MaxUnits)));
    }
    float ValueOf(int units) const { return float(units) / scale + center; }
};

bool IsFinite(const Aabb& box) {
    return std::isfinite(box.min.x) && std::isfinite(box.min.y) && std::isfinite(box.max.x) &&
           std::isfinite(box.max.y);
}

Aabb SweptBox(const ShapeHandle& handle, float padding, float velocityToDisplacement) {
    Aabb box = handle.shape->GetAabb(handle.t2, padding);
    const Vec2 offset = handle.fastLinearVel * velocityToDisplacement;
    (offset.x < 0.0f ? box.min.x : box.max.x) += offset.x;
    (offset.y < 0.0f ? box.min.y : box.max.y) += offset.y;
    return box;
}

// How far the box of a bridge piece can reach from its centre at any angle, and a little more, because
// rounding must not hide a neighbour.
float ReachOf(const ShapeHandle& handle, float padding, float velocityToDisplacement) {
    const Shape& shape = *handle.shape;
    float reach = shape.radius + padding;
    if (shape.type == Shape::Type::Segment)
        reach += static_cast<const Segment&>(shape).halfLengthX;
    else if (shape.type != Shape::Type::Circle)
        return std::numeric_limits<float>::infinity();
    const float speed = std::fabs(handle.fastLinearVel.x) + std::fabs(handle.fastLinearVel.y);
    return 1.01f * (reach + speed * velocityToDisplacement) + 0.1f;
}

}  // namespace

void OneAxisSweepAndPrune::FindPotentialPairs(const ShapeHandle* shapes, int numShapes,
                                              const CollisionFilter& filter,
                                              const Kelo::Math::Bounds2& bounds,
                                              FastList<int32_t>& potentialPairIndices,
                                              FastList<int32_t>& potentialPairIndices_WithTriggers,
                                              float velocityToDisplacement) {
    ASSERT(numShapes <= MaxUnits + 1);  // what fits into the lower half of a marker
    ASSERT(bounds.min.x < bounds.max.x && bounds.min.y < bounds.max.y);
    const Quantizer quantizeX(bounds.min.x, bounds.max.x);
    const Quantizer quantizeY(bounds.min.y, bounds.max.y);
    // With half of the tolerance on each side, boxes meet when their shapes are within the tolerance. A
    // little more than half a unit on each side makes every box wider than a unit.
    const float padding = std::max(collisionTolerance * 0.5f, 0.55f / quantizeX.scale);
    const auto add = [&](int index) {
        const ShapeHandle& handle = shapes[index];
        const Aabb box = SweptBox(handle, padding, velocityToDisplacement);
        if (!IsFinite(box)) return;  // exploded; the world removes or freezes it later in this step
        AabbInfo& info = aabbs[index];
        info.minX = int16_t(std::min(quantizeX(box.min.x), MaxUnits - 1));
        info.maxX = int16_t(std::max(quantizeX(box.max.x), info.minX + 1));
        info.minY = int16_t(quantizeY(box.min.y));
        info.maxY = int16_t(quantizeY(box.max.y));
        info.collisionGroup = handle.collisionGroup;
        info.layer = handle.layer;
        info.isTrigger = handle.isTrigger;
        markers.push_back(Marker(info.minX, index));
        if (!IsOfBridge(handle)) nonBridgeShapes.push_back({box, handle.layer});
    };

    aabbs.resize(std::max(aabbs.size(), size_t(numShapes)));
    markers.clear();
    nonBridgeShapes.clear();
    for (int i = 0; i < numShapes; ++i)
        if (IsCollidable(shapes[i]) && !IsOfBridge(shapes[i])) add(i);
    if (nonBridgeShapes.empty()) return;

    // A piece of the bridge only takes part if something is near it. Finding that out is cheaper than sorting
    // the piece, unless there are many other things to compare it with.
    constexpr size_t MaxToCompare = 32;
    uint64_t nonBridgeLayers = 0;
    Aabb nonBridgeBox = nonBridgeShapes.front().box;
    for (const NonBridgeShape& other : nonBridgeShapes) {
        nonBridgeLayers |= CollisionFilter::Bit(other.layer);
        nonBridgeBox.Include(other.box.min);
        nonBridgeBox.Include(other.box.max);
    }
    const auto hasNeighbour = [&](const ShapeHandle& handle) {
        const uint64_t layers = filter.CollisionMask(handle.layer);
        if (!(layers & nonBridgeLayers)) return false;
        if (nonBridgeShapes.size() > MaxToCompare) return true;
        const float reach = ReachOf(handle, padding, velocityToDisplacement);
        const Vec2 center = handle.t2.position;
        const auto isNear = [&](const Aabb& box) {
            return center.x + reach >= box.min.x && center.x - reach <= box.max.x &&
                   center.y + reach >= box.min.y && center.y - reach <= box.max.y;
        };
        return isNear(nonBridgeBox) && std::ranges::any_of(nonBridgeShapes, [&](const NonBridgeShape& other) {
                   return layers & CollisionFilter::Bit(other.layer) && isNear(other.box);
               });
    };
    for (int i = 0; i < numShapes; ++i)
        if (IsCollidable(shapes[i]) && IsOfBridge(shapes[i]) && hasNeighbour(shapes[i])) add(i);
    std::sort(markers.begin(), markers.end());
    Sweep(filter, potentialPairIndices, potentialPairIndices_WithTriggers);
}

void OneAxisSweepAndPrune::GetSweptBoxes(const Kelo::Math::Bounds2& bounds, std::vector<Aabb>& boxes) const {
    const Quantizer quantizeX(bounds.min.x, bounds.max.x);
    const Quantizer quantizeY(bounds.min.y, bounds.max.y);
    boxes.clear();
    for (const uint32_t marker : markers) {
        const AabbInfo& info = aabbs[ShapeIndexOf(marker)];
        Aabb& box = boxes.emplace_back();
        box.min = {quantizeX.ValueOf(info.minX), quantizeY.ValueOf(info.minY)};
        box.max = {quantizeX.ValueOf(info.maxX), quantizeY.ValueOf(info.maxY)};
    }
}

void OneAxisSweepAndPrune::Sweep(const CollisionFilter& filter, FastList<int32_t>& potentialPairIndices,
                                 FastList<int32_t>& potentialPairIndices_WithTriggers) {
    const auto pair = [&](int16_t a, int16_t b) {
        const AabbInfo &boxA = aabbs[a], &boxB = aabbs[b];
        if (boxA.minY > boxB.maxY || boxB.minY > boxA.maxY) return;
        if (boxA.collisionGroup == boxB.collisionGroup) return;
        if (!filter.IsColliding(boxA.layer, boxB.layer)) return;
        const auto [lower, higher] = std::minmax(a, b);
        (boxA.isTrigger || boxB.isTrigger ? potentialPairIndices_WithTriggers : potentialPairIndices)
            .Add(Vec2Short{lower, higher}.key());
    };
    // Boxes that ended before this one begins are dropped from the list on the way.
    const auto pairWithActive = [&](std::vector<int16_t>& active, int16_t index) {
        const int begin = aabbs[index].minX;
        size_t kept = 0;
        for (const int16_t other : active) {
            if (aabbs[other].maxX < begin) continue;
            active[kept++] = other;
            pair(index, other);
        }
        active.resize(kept);
    };
    int maxWidth = 0;  // of the bridge pieces so far
    activeShapes.clear();
    activeDynamicShapes.clear();
    bridgeShapes.clear();
    for (const uint32_t marker : markers) {
        if (potentialPairIndices.Count() + potentialPairIndices_WithTriggers.Count() >= MaxPairs) return;
        const int16_t index = ShapeIndexOf(marker);
        const AabbInfo& box = aabbs[index];
        const bool isFixed = box.collisionGroup == FixedGroup;
        pairWithActive(isFixed ? activeDynamicShapes : activeShapes, index);
        if (box.collisionGroup == BridgeGroup) {
            maxWidth = std::max(maxWidth, box.maxX - box.minX);
            bridgeShapes.push_back(index);
            continue;
        }
        activeShapes.push_back(index);
        if (!isFixed) activeDynamicShapes.push_back(index);
        // Pieces of the bridge are short, so those that haven't ended yet began not far from here.
        for (size_t k = bridgeShapes.size(); k-- > 0 && aabbs[bridgeShapes[k]].minX + maxWidth >= box.minX;)
            if (aabbs[bridgeShapes[k]].maxX >= box.minX) pair(index, bridgeShapes[k]);
    }
}

}  // namespace KeloPhysics
