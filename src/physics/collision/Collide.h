#pragma once

#include <unordered_set>

#include "foundation/FastList.h"
#include "physics/collision/CollisionDispatcherImpl.h"
#include "physics/collision/CollisionEvent.h"
#include "physics/collision/CollisionFilter.h"

namespace KeloPhysics {

struct ShapePair;

struct WorldCollisionInput {
    const Kelo::Physics::ShapeHandle* shapeHandles = nullptr;
    const FastList<int32_t>* broadphasePairs = nullptr;         // sorted
    FastList<Kelo::Physics::CollisionCache>* caches = nullptr;  // one for each pair
    const Kelo::Physics::Solver::SolverNode* nodes = nullptr;
    const Kelo::Physics::Solver::Motion* solverMotions = nullptr;
};

struct WorldCollisionOutput {
    FastList<CollisionInfo> collisionInfos{32};
    FastList<Kelo::Physics::CollisionEvent> collisionEvents;

    void Clear() {
        collisionInfos.Clear();
        collisionEvents.Clear();
    }
};

// The collision module: keeps the shapes of the world, and finds the contacts of the pairs that the
// broadphase reports.
class Collide {
  public:
    CollisionFilter filter;
    FastList<Kelo::Physics::ShapeHandle> shapeHandles;
    // The contact memory of these shapes is void. To be emptied once the persistent cache has seen it.
    std::unordered_set<int16_t> invalidateShapeIndices;

    // Copied from the solver's settings before each step.
    float collisionTolerance = 1.0f;
    float maxContactPointDistance = 0.01f;
    // Keeps the place of a removed shape, so that no other shape changes its index during a run.
    bool onlyDisableShapesInsteadOfRemovingThem = true;

    void Clear();
    // An invalid index when the world is full; the object then has no collision.
    Kelo::Physics::ShapeHandleIndex AddShapeHandle(const Kelo::Physics::ShapeHandle& shapeHandle);
    void RemoveShapeHandle(Kelo::Physics::ShapeHandleIndex idxToRemove);

    // Adds one or two contacts for each pair that is close enough, second points right behind the first, and
    // a report for each pair with listeners.
    void DetectCollisions(const WorldCollisionInput& input, WorldCollisionOutput& output,
                          const Kelo::Physics::SolverSettings& settings) const;
    // Finds a contact anew for where its shapes have come to. The solver follows it by its linear values,
    // which is faster; this shows how well they hold.
    void RecalculateFull_KeptForReference(CollisionInfo& info, const Kelo::Physics::Solver::SolverNode* nodes,
                                          const Kelo::Physics::Solver::Motion* motions,
                                          const Kelo::Physics::SolverSettings& settings) const;

  private:
    void DetectCollision(int pairIndex, const WorldCollisionInput& input, WorldCollisionOutput& output,
                         const Kelo::Physics::SolverSettings& settings) const;
    // True for a fast pair, whose linear values are cached along the way.
    bool FindContacts(const ShapePair& pair, CollisionHandler handler,
                      const Kelo::Physics::SolverSettings& settings, HandlerOutput& found) const;

    CollisionDispatcherImpl dispatcher;
    bool wasFullReported = false;
};

}  // namespace KeloPhysics
