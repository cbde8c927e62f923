#pragma once

#include <unordered_set>

#include "foundation/FastList.h"
#include "physics/collision/CollisionDispatcherImpl.h"
#include "physics/collision/CollisionEvent.h"
#include "physics/collision/CollisionFilter.h"

namespace KeloPhysics {

struct ShapePair;

// What the search for contacts reads: shapes, the pairs of them that may touch, and how their owners move.
struct WorldCollisionInput {
    const Kelo::Physics::ShapeHandle* shapeHandles = nullptr;
    const FastList<int32_t>* broadphasePairs = nullptr;         // sorted
    FastList<Kelo::Physics::CollisionCache>* caches = nullptr;  // what each of these pairs remembers
    const Kelo::Physics::Solver::SolverNode* nodes = nullptr;
    const Kelo::Physics::Solver::Motion* solverMotions = nullptr;
};

// What a step has found: contacts for the solver, and events for the listeners.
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
    // Shapes that were changed, or whose index now means another shape: their contacts have to forget
    // everything. Every step hands these to the PersistentCollisionCache and empties the set.
    std::unordered_set<int16_t> invalidateShapeIndices;

    // In metres; copied from the solver's settings before each step.
    float collisionTolerance = 1.0f;
    float maxContactPointDistance = 0.01f;
    // Leaves the place of a removed shape empty, so that no other shape changes its index during a run.
    bool onlyDisableShapesInsteadOfRemovingThem = true;

    void Clear();
    // Returns an invalid index when there is no room left. The object then touches nothing.
    Kelo::Physics::ShapeHandleIndex AddShapeHandle(const Kelo::Physics::ShapeHandle& shapeHandle);
    void RemoveShapeHandle(Kelo::Physics::ShapeHandleIndex idxToRemove);

    // Finds one or two contact points for each pair that is close enough. In the list, the second point comes
    // right after the first one. Adds an event for each pair that has collision listeners.
    void DetectCollisions(const WorldCollisionInput& input, WorldCollisionOutput& output,
                          const Kelo::Physics::SolverSettings& settings) const;
    // Finds a contact again, where its shapes are now. The solver doesn't use this function: it takes the
    // distance as linear in how the shapes move (see CollisionInfo). The function is there to measure how
    // exact that is.
    void RecalculateFull_KeptForReference(CollisionInfo& info, const Kelo::Physics::Solver::SolverNode* nodes,
                                          const Kelo::Physics::Solver::Motion* motions,
                                          const Kelo::Physics::SolverSettings& settings) const;

  private:
    void DetectCollision(int pairIndex, const WorldCollisionInput& input, WorldCollisionOutput& output,
                         const Kelo::Physics::SolverSettings& settings) const;
    // Returns true if it has looked ahead along the path of the pair (HighFrequencyCollision). CacheValues
    // has then been called for the contacts.
    bool FindContacts(const ShapePair& pair, CollisionHandler handler,
                      const Kelo::Physics::SolverSettings& settings, HandlerOutput& found) const;

    CollisionDispatcherImpl dispatcher;
    bool wasFullReported = false;
};

}  // namespace KeloPhysics
