#pragma once

#include <array>

#include "engine/core/Assert.h"
#include "physics/collision/CollisionInfo.h"

namespace KeloPhysics {

// Two shapes that are near each other, and their poses in the world.
struct HandlerInput {
    Transform2 wTa;
    Transform2 wTb;
    const Shape* a = nullptr;
    const Shape* b = nullptr;
    float collisionTolerance = 0.0f;  // metres; contact points whose surfaces are farther apart are dropped
    float maxDistForNewPoint = 0.0f;  // metres; a new contact point needs surfaces that are this near
};

// The contact points that a routine has found between two shapes: none, one or two. `info0.cacheValue` holds
// what the pair remembers: the routine reads and updates it.
struct HandlerOutput {
    CollisionInfo info0;
    CollisionInfo secondaryInfo1;
    int numInfos = 1;
    int closestFeatureIdx = 0;  // which of the two points is the closer one

    CollisionInfo& GetInfo(int idx) { return idx != 0 ? secondaryInfo1 : info0; }
};

using CollisionHandler = void (*)(const HandlerInput& input, HandlerOutput& output);

struct HandlerInfo {
    CollisionHandler handler = nullptr;              // null for shapes that pass through each other
    EntityTypes entityTypes = EntityTypes::Invalid;  // what such shapes belong to
    bool isReversed = false;  // the routine takes the second shape of the pair as its first
};

// Knows the routine that finds the contacts between two kinds of shapes. A routine always takes a polygon
// before a segment, and a segment before a circle.
class CollisionDispatcherImpl {
  public:
    CollisionDispatcherImpl();

    const HandlerInfo& GetHandler(Shape::Type first, Shape::Type second) const {
        ASSERT(size_t(first) < Count && size_t(second) < Count);
        return handlers[size_t(first)][size_t(second)];
    }
    void RegisterHandler(Shape::Type a, Shape::Type b, EntityTypes entityTypes, CollisionHandler handler);
    // Lets the two kinds pass through each other.
    void NotHandling(Shape::Type a, Shape::Type b);

  private:
    static constexpr size_t Count = size_t(Shape::Type::NumCollisionValues);
    std::array<std::array<HandlerInfo, Count>, Count> handlers;
};

}  // namespace KeloPhysics
