/*
 * Finds pairs of shapes whose boxes overlap, by sweeping along the x axis. FindPotentialPairs
 * turns each shape into a box in whole steps, SortMarkers puts the begins and ends of the boxes in
 * order, and Sweep walks through them with lists of the boxes that are open at that place. The
 * markers stay from call to call, because the last order is a good start for the next. Found pairs
 * are appended to the caller's lists, which are not cleared here.
 */
#include "physics/OneAxisSweepAndPrune.h"

#include <algorithm>
#include <cmath>

#include "foundation/Vec2Short.h"
#include "physics/CollisionFilter.h"
#include "physics/Definitions.h"
#include "physics/ShapeHandle.h"

namespace KeloPhysics {

using Common::Math::Vec2Short;
using Kelo::Physics::ShapeHandle;

namespace {

constexpr int MaxStep = 32767;
constexpr auto BridgeGroup = int16_t(CollisionGroup::Bridge);

bool TakesPart(const ShapeHandle& handle) {
    return handle.shape && handle.layer != Layer::CollideNothing;
}
bool IsOfBridge(const ShapeHandle& handle) {
    return handle.collisionGroup == BridgeGroup || !TakesPart(handle);
}

// Where a box ends on the x axis: the place, begin markers before end markers of the same place, then the
// shape's index. So the order of the markers never depends on how they are sorted.
uint32_t Marker(int place, bool isEnd, int shapeIndex) {
    // Adding 32768 makes the place non-negative, so comparing the numbers compares the places. The
    // end of shape 3 at place 0 is 0x80008003. The index has 15 bits, so shape indices must stay
    // below 32768.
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

    // The maximum must be greater than the minimum. Bounds from -100 to 100 give 327.67 steps per
    // unit: 50 becomes 16383, and 300 is held at 32767.
    Quantizer(float min, float max) : scale(MaxStep / ((max - min) * 0.5f)), center((min + max) * 0.5f) {}
    int operator()(float value) const {
        return int(std::clamp(scale * (value - center), float(-MaxStep), float(MaxStep)));
    }
};

bool IsFinite(const Aabb& box) {
    return std::isfinite(box.min.x) && std::isfinite(box.min.y) && std::isfinite(box.max.x) &&
           std::isfinite(box.max.y);
}

// Stretches the box only towards where the shape is heading: a way of (2, -1) raises max.x by 2
// and lowers min.y by 1.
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
    // Shapes of the bridge form no pairs among themselves, as Sweep drops pairs of the same group.
    // With no shapes at all this returns too.
    if (std::all_of(shapes, shapes + numShapes, IsOfBridge)) return;

    const Quantizer stepsX(bounds.min.x, bounds.max.x);
    const Quantizer stepsY(bounds.min.y, bounds.max.y);
    // Each of two shapes brings half of the tolerance, but no less than 0.55 of a step on the x
    // axis.
    const float padding = std::max(collisionTolerance * 0.5f, 0.55f / stepsX.scale);
    boxes.resize(numShapes);
    for (int i = 0; i < numShapes; ++i) {
        const ShapeHandle& handle = shapes[i];
        boxes[i] = {};
        AabbInfo& info = boxes[i].info;
        info.minY = MaxStep;  // until it is known to take part, it is above and below everything
        // One step below the lowest place the quantizer yields, so the y test in Sweep fails even
        // against a box that reaches the upper border.
        info.maxY = -MaxStep - 1;
        if (!TakesPart(handle)) continue;
        const Aabb box = SweptBox(handle, padding, velocityToDisplacement);
        // A NaN would get through std::clamp, and converting it to int is undefined.
        if (!IsFinite(box)) continue;  // a body that exploded waits for the end of the frame

        info.minY = int16_t(stepsY(box.min.y));
        info.maxY = int16_t(stepsY(box.max.y));
        info.collisionGroup = handle.collisionGroup;
        info.layer = handle.layer;
        info.isTrigger = handle.isTrigger;
        // Begin stops one step short of the border so that begin + 1 still fits into 16 bits.
        boxes[i].begin = int16_t(std::min(stepsX(box.min.x), MaxStep - 1));
        boxes[i].end = int16_t(std::max(stepsX(box.max.x), boxes[i].begin + 1));
    }
    SortMarkers();
    Sweep(filter, potentialPairIndices, potentialPairIndices_WithTriggers);
}

void OneAxisSweepAndPrune::SortMarkers() {
    const auto update = [this](uint32_t marker) {
        const Box& box = boxes[ShapeIndexOf(marker)];
        return Marker(IsEnd(marker) ? box.end : box.begin, IsEnd(marker), ShapeIndexOf(marker));
    };
    // Shapes that take no part have markers as well, so the count changes only with the number of
    // shapes. If shapes merely swap indices, the old markers still name each index twice, and only
    // the sorting takes longer.
    if (markers.size() != 2 * boxes.size()) {
        markers.clear();
        for (size_t i = 0; i < boxes.size(); ++i)
            for (bool isEnd : {false, true}) markers.push_back(update(Marker(0, isEnd, int(i))));
        std::sort(markers.begin(), markers.end());
        return;
    }
    // Insertion sort, which is quick when few boxes have passed each other since the last call.
    // Markers before i are already updated; those after it still hold old places, but their index
    // and kind are valid.
    for (size_t i = 0; i < markers.size(); ++i) {
        const uint32_t marker = update(markers[i]);
        size_t place = i;
        for (; place > 0 && markers[place - 1] > marker; --place) markers[place] = markers[place - 1];
        markers[place] = marker;
    }
}

void OneAxisSweepAndPrune::Sweep(const CollisionFilter& filter, FastList<int32_t>& potentialPairIndices,
                                 FastList<int32_t>& potentialPairIndices_WithTriggers) {
    openBridgeAabbs.Clear();
    openOtherAabbs.Clear();
    for (uint32_t marker : markers) {
        const int16_t index = ShapeIndexOf(marker);
        AabbInfo info = boxes[index].info;
        const bool isOfBridge = info.collisionGroup == BridgeGroup;
        FastList<AabbInfo>& open = isOfBridge ? openBridgeAabbs : openOtherAabbs;
        if (IsEnd(marker)) {
            // In `boxes`, overlapIdx is the position in the open list; in the entries of that list
            // it is the shape's index. If 4, 7 and 9 are open and 4 ends, 9 moves to position 0,
            // and its box has to learn that. A begin must therefore come before its end, or there
            // would be no entry to remove.
            const int16_t gap = info.overlapIdx;
            const int16_t movedIndex = open.RemoveAtAndSwap_Faster_Unchecked(gap).overlapIdx;
            boxes[movedIndex].info.overlapIdx = gap;
            continue;
        }

        const auto pairWith = [&](const AabbInfo& other) {
            if (info.minY > other.maxY || other.minY > info.maxY) return;
            if (info.collisionGroup == other.collisionGroup) return;
            if (!filter.IsColliding(info.layer, other.layer)) return;
            // The lower index goes first, so a pair has the same key whichever box opens first.
            const auto [lower, higher] = std::minmax(index, other.overlapIdx);
            (info.isTrigger || other.isTrigger ? potentialPairIndices_WithTriggers : potentialPairIndices)
                .Add(Vec2Short{lower, higher}.key());
        };
        // The new box is compared before it is added, so it never meets itself and each pair is
        // found once, when the later box opens.
        for (const AabbInfo& other : openOtherAabbs) pairWith(other);
        if (!isOfBridge)
            for (const AabbInfo& other : openBridgeAabbs) pairWith(other);
        boxes[index].info.overlapIdx = int16_t(open.Count());
        info.overlapIdx = index;
        open.Add(info);
    }
}

}  // namespace KeloPhysics
