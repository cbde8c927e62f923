/*
 * Handles the breaking of an edge: refuses it, lets the edge break without debris, or replaces it
 * by two pieces, and returns whether the original edge may go.
 */
#include "physics/glue/DefaultEdgeListener.h"

#include "engine/FieldValues.h"
#include "engine/Log.h"
#include "physics/EdgeHandle.h"
#include "physics/World.h"
#include "physics/glue/Edge.h"

namespace Kelo::Physics::Scene {

FIELDS_OF_DERIVED(DefaultEdgeListener, DebrisListener, createDebrisEdges, debrisLengthFraction, logBrekage)

bool DefaultEdgeListener::OnEdgeBroken(EdgeHandle& e) {
    if (!allowBreaking) return false;
    if (logBrekage) engine::LogInfo("Breaking");
    auto& world = *static_cast<KeloPhysics::World*>(e.world);
    // Both end nodes are handled before the debris is decided on, so this happens even if no
    // pieces are made.
    world.ModifyShapeOfNode(*e.node0);
    world.ModifyShapeOfNode(*e.node1);
    if (!createDebrisEdges) return !reuseOriginalEdge;

    const auto pieces = BreakApart(e, debrisLengthFraction, debrisNodeBaseMass, DebrisMaterialOf(e));
    // Splitting a rope needs the scene objects of the old edge and of both pieces. If one is
    // missing, the break goes on without it.
    if (pieces && e.sceneEdgeComponent && pieces->SceneEdge(0) && pieces->SceneEdge(1))
        MaybeSplitRope(*e.sceneEdgeComponent, debrisLengthFraction, *pieces->SceneEdge(0),
                       *pieces->SceneEdge(1), nullptr);
    return MayGo(e, pieces);
}

}  // namespace Kelo::Physics::Scene
