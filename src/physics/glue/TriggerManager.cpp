/*
 * Breaks edges that reach into a trigger, spreading the work over several updates. A round takes a
 * copy of the world's edges and checks up to edgesPerUpdate of them per call. When nextIdx reaches
 * the end it returns to -1, and the next call starts a new round.
 */
#include "physics/glue/TriggerManager.h"

#include <algorithm>
#include <cmath>

#include "physics/bodies/EdgeHandle.h"
#include "physics/bodies/EdgeMaterial.h"
#include "physics/collision/EdgePolygon.h"
#include "physics/glue/Edge.h"
#include "physics/glue/Trigger.h"
#include "physics/math/shapes/PolygonIntersection.h"
#include "physics/world/World.h"

namespace Kelo::Physics::Gameplay {

namespace {

bool IsBreakable(const EdgeHandle& edge) {
    // Infinite strength marks an edge that nothing may break here. An edge that left the world
    // since the copy was made is skipped as well.
    return edge.isAddedToWorld() && edge.material && !std::isinf(edge.material->strength);
}

bool IsOfBridge(const EdgeHandle& edge) {
    return edge.sceneEdgeComponent && edge.sceneEdgeComponent->userData;
}

}  // namespace

void TriggerManager::UpdateOverlapChecks(KeloPhysics::World& world) {
    areNewEdgesBroken = false;
    if (triggers.empty()) return;
    if (nextIdx < 0) {
        // Thanks to the copy, breaking edges can't shift the index. Edges added meanwhile wait for
        // the next round.
        edges = world.edgeHandles;
        nextIdx = 0;
    }
    const int end = std::min(nextIdx + edgesPerUpdate, static_cast<int>(edges.size()));
    for (; nextIdx < end; nextIdx++) {
        const EdgePtr& edge = edges[nextIdx];
        if (!IsBreakable(*edge) || !IsInTrigger(*edge)) continue;
        // Other edges break too, but don't set the flag.
        areNewEdgesBroken |= IsOfBridge(*edge);
        world.BreakEdge(edge);
    }
    if (nextIdx < static_cast<int>(edges.size())) return;
    edges.clear();
    nextIdx = -1;
}

bool TriggerManager::IsInTrigger(EdgeHandle& edge) const {
    Math::Transform2 pose;
    const Collide::SegmentPolygon polygon = CreatePolygon_FromEdge(edge, pose);
    const auto reachesIn = [&](const Trigger* trigger) {
        return std::any_of(trigger->shapes.begin(), trigger->shapes.end(), [&](const auto& shape) {
            return Collide::PolygonIntersection::Overlap(shape, trigger->t2, polygon, pose);
        });
    };
    return std::any_of(triggers.begin(), triggers.end(), reachesIn);
}

void TriggerManager::Clear() {
    triggers.clear();
    edges.clear();
    nextIdx = -1;
}

}  // namespace Kelo::Physics::Gameplay
