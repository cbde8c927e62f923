/*
 * Answers the world when an edge breaks: the edge either stays as it is, or BreakApart makes
 * debris of it and its rope is shared between the pieces. The result says whether the world may
 * remove the edge.
 */
#include "physics/glue/listeners/DefaultEdgeListener.h"

#include "engine/content/FieldValues.h"
#include "engine/core/Log.h"
#include "physics/bodies/EdgeHandle.h"
#include "physics/glue/Edge.h"
#include "physics/world/World.h"

namespace Kelo::Physics::Scene {

FIELDS_OF_DERIVED(DefaultEdgeListener, DebrisListener, createDebrisEdges, debrisLengthFraction, logBrekage)

bool DefaultEdgeListener::OnEdgeBroken(EdgeHandle& e) {
    if (!allowBreaking) return false;
    if (logBrekage) engine::LogInfo("Breaking");
    auto& world = *static_cast<KeloPhysics::World*>(e.world);
    world.ModifyShapeOfNode(*e.node0);
    world.ModifyShapeOfNode(*e.node1);
    if (!createDebrisEdges) return !reuseOriginalEdge;

    const auto pieces = BreakApart(e, debrisLengthFraction, debrisNodeBaseMass, DebrisMaterialOf(e));
    // The rope belongs to the scene, so it is split only if the broken edge and both pieces have
    // scene objects. The break in the simulation stands either way.
    if (pieces && e.sceneEdgeComponent && pieces->SceneEdge(0) && pieces->SceneEdge(1))
        MaybeSplitRope(*e.sceneEdgeComponent, debrisLengthFraction, *pieces->SceneEdge(0),
                       *pieces->SceneEdge(1), nullptr);
    return CanRemove(e, pieces);
}

}  // namespace Kelo::Physics::Scene
