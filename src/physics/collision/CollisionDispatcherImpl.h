#pragma once

#include <array>

#include "physics/collision/CollisionInfo.h"

namespace KeloPhysics {

struct HandlerInput {
    Transform2 wTa;
    Transform2 wTb;
    const Shape* a = nullptr;
    const Shape* b = nullptr;
    float collisionTolerance = 0.0f;  // a contact point farther apart is dropped
    float maxDistForNewPoint = 0.0f;  // a new one has to be as close
};

// Up to two contact points. The first record's `cacheValue` is the memory of the pair, before and after.
struct HandlerOutput {
    CollisionInfo info0;
    CollisionInfo secondaryInfo1;
    int numInfos = 1;
    int closestFeatureIdx = 0;

    CollisionInfo& GetInfo(int idx) { return idx != 0 ? secondaryInfo1 : info0; }
};

using CollisionHandler = void (*)(const HandlerInput& input, HandlerOutput& output);

struct HandlerInfo {
    CollisionHandler handler = nullptr;  // none: see NotHandling
    EntityTypes entityTypes = EntityTypes::Invalid;
    bool isReversed = false;  // the routine wants the pair's second shape first
};

// Finds the contact routine for two kinds of shapes. The routines take polygons first, then segments, then
// circles.
class CollisionDispatcherImpl {
  public:
    CollisionDispatcherImpl();

    const HandlerInfo& GetHandler(Shape::Type first, Shape::Type second) const {
        return handlers[size_t(first)][size_t(second)];
    }
    void RegisterHandler(Shape::Type a, Shape::Type b, EntityTypes entityTypes, CollisionHandler handler);
    // The two kinds pass through each other.
    void NotHandling(Shape::Type a, Shape::Type b);

  private:
    static constexpr size_t Count = size_t(Shape::Type::NumCollisionValues);
    std::array<std::array<HandlerInfo, Count>, Count> handlers;
};

}  // namespace KeloPhysics
