/*
 * Splits an edge at a fraction of its length. BreakApart makes two new nodes at the same place,
 * one for each piece, and lets each piece run from an old node to its new node. The first piece is
 * either a new edge or, if CanReuse agrees, the broken edge itself, which Reattach moves to its
 * new node. A derived listener calls BreakApart first, can then share out the rope with
 * MaybeSplitRope, and asks CanRemove for the answer that it gives to the world.
 */
#include "physics/glue/listeners/DebrisListener.h"

#include "engine/content/FieldValues.h"
#include "engine/core/Assert.h"
#include "physics/bodies/EdgeHandle.h"
#include "physics/bodies/EdgeMaterial.h"
#include "physics/bodies/Node.h"
#include "physics/bodies/NodeHandle.h"
#include "physics/bodies/Rope.h"
#include "physics/collision/Collide.h"
#include "physics/glue/Edge.h"
#include "physics/math/shapes/SurfaceMaterial.h"
#include "physics/world/IEdgeListener.h"
#include "physics/world/World.h"

namespace Kelo::Physics::Scene {

using KeloPhysics::Edge;
using KeloPhysics::Layer;
using KeloPhysics::MotionType;
using KeloPhysics::Rope;
using KeloPhysics::RopeNode;
using KeloPhysics::World;
using Math::Vec2;

FIELDS_OF_DERIVED(DebrisListener, ListenerBase, allowBreaking, collideDebrisNodes, debrisNodeRadius,
                  debrisNodePhysicsMaterial, debrisNodeBaseMass, collideDebrisEdges,
                  collidingMaterialForDebris, nonCollidingMaterialForDebris, springMaterialForDebris,
                  reuseOriginalEdge)

namespace {

World& WorldOf(const EdgeHandle& e) {
    // The cast is not checked at run time, so the edge's world has to be set and has to be a
    // KeloPhysics::World.
    return *static_cast<World*>(e.world);
}

}  // namespace

Edge* DebrisListener::Pieces::SceneEdge(int i) const {
    // Null if the piece has no scene object, so callers have to test the result.
    return edges[i]->sceneEdgeComponent;
}

KeloPhysics::Node* DebrisListener::Pieces::SceneNode(int i) const {
    return breakNodes[i]->sceneNodeComponent;
}

bool DebrisListener::IsColliding(const EdgeHandle& e) const {
    return collideDebrisEdges && e.material && e.material->enableCollision;
}

DebrisListener::MaterialPtr DebrisListener::DebrisMaterialOf(const EdgeHandle& e) const {
    // Springs are sorted out first, so a spring that collides gets the spring material too.
    if (e.material && e.material->isSpring) return springMaterialForDebris;
    return IsColliding(e) ? collidingMaterialForDebris : nonCollidingMaterialForDebris;
}

bool DebrisListener::CanRemove(const EdgeHandle& e, const std::optional<Pieces>& pieces) const {
    // Only the first piece can be the broken edge itself, so comparing that one is enough. Without
    // pieces nothing lives on, and the edge may go.
    return !pieces || pieces->edges[0].get() != &e;
}

std::optional<DebrisListener::Pieces> DebrisListener::BreakApart(EdgeHandle& e, float t, float nodeMass,
                                                                 const MaterialPtr& material) {
    ASSERT(e.isAddedToWorld());
    World& world = WorldOf(e);
    const float length = e.length();
    // Worked out before the loop, because Reattach passes the debris material to the edge, and
    // IsColliding has to judge the material from before the break.
    const bool isColliding = IsColliding(e) && material && material->enableCollision;
    const NodePtr oldNodes[2] = {e.node0, e.node1};

    Pieces pieces;
    for (NodePtr& node : pieces.breakNodes) node = CreateBreakNode(e, t, nodeMass);
    // If the second node found no room, the first is taken out again, so that a failed break
    // leaves no loose node behind.
    if (!pieces.breakNodes[1]->isAddedToWorld()) {
        world.RemoveNode(pieces.breakNodes[0]);
        return std::nullopt;
    }

    // With t = 0.25 and a length of 4, the first piece gets 1 and the second gets 3. At t = 0 or
    // 1, one piece has the length 0.
    const float lengths[2] = {t * length, (1.0f - t) * length};
    const bool isReused = CanReuse(e, *pieces.breakNodes[0]);
    // The second piece comes first. A run's result depends on the order in which edges join the world.
    for (int i : {1, 0}) {
        EdgeDefinition define;
        define.material = material;
        define.lengthOverride = lengths[i];
        if (i == 0 && isReused) {
            Reattach(e, pieces.breakNodes[0], define);
            // CanRemove later recognises a reused edge by this pointer.
            pieces.edges[0] = e.shared_from_this();
        } else {
            pieces.edges[i] = World::CreateEdge_Inner(oldNodes[i], pieces.breakNodes[i], define);
        }
        if (isColliding) SetPieceShape(*pieces.edges[i]);
    }
    // New edges join only after the loop, because SetPieceShape gives a first shape only to an
    // edge outside the world. A reused edge never left the world, so it is not added again.
    world.AddEdge(pieces.edges[1], false);
    if (!isReused) world.AddEdge(pieces.edges[0], false);
    return pieces;
}

NodePtr DebrisListener::CreateBreakNode(const EdgeHandle& e, float t, float mass) {
    const Solver::SolverNode& from = e.node0->solverNode();
    const Solver::SolverNode& to = e.node1->solverNode();
    // At t = 0.25 between x = 0 and x = 4 the node starts at x = 1. The velocity is blended in the
    // same way, so the pieces carry on the motion of the edge.
    const NodePtr node = NodeHandle::Create(MotionType::Dynamic, mass, LerpUnclamped(from.pos, to.pos, t),
                                            LerpUnclamped(from.vel, to.vel, t));
    // Until the next step, nodes are drawn on the way from their old position, so this one needs one on the
    // edge.
    node->oldPos() = LerpUnclamped(e.node0->oldPos(), e.node1->oldPos(), t);
    if (collideDebrisNodes) {
        KeloPhysics::Layer layer = IsColliding(e) ? Layer::DebrisRoadNode : Layer::DebrisNonRoadNode;
        node->SetShape(CreateShapeAndHandle(
            NodeShapeDefinition{true, layer, debrisNodeRadius, debrisNodePhysicsMaterial}));
    }
    WorldOf(e).AddNode(node);
    return node;
}

bool DebrisListener::CanReuse(const EdgeHandle& e, const NodeHandle& newNode) const {
    // Reattach uses these three scene components without testing them, so this has to hold before
    // it is called.
    return reuseOriginalEdge && e.sceneEdgeComponent && e.node1->sceneNodeComponent &&
           newNode.sceneNodeComponent;
}

void DebrisListener::Reattach(EdgeHandle& e, const NodePtr& newNode, const EdgeDefinition& define) const {
    World& world = WorldOf(e);
    if (e.shapeHandleIndex.isValid()) {
        // SetPieceShape gives the shape a debris layer later, but only if the piece collides.
        // Without this line, the old shape of a piece that should not collide could go on
        // colliding.
        e.shapeHandleIndex.Get().layer = Layer::CollideNothing;
        world.ModifyShapeOfEdge(e);
    }
    const NodePtr oldNode = e.node1;
    // Listeners hear of the old node while the edge is still attached to it, and of the new node
    // only after the edge has been rebuilt.
    for (IEdgeListener* listener : world.edgeListeners) listener->OnEdgeDetachedFromNode(e, *oldNode);
    e.sceneEdgeComponent->ReplaceNodePart(*oldNode->sceneNodeComponent,
                                          {newNode->sceneNodeComponent, KeloPhysics::Part::A});
    world.ReCreateEdge_InWorld_CopyPasted(e, *e.node0, *newNode, define);
    for (IEdgeListener* listener : world.edgeListeners) listener->OnEdgeAttachedToNode(e, *newNode);
}

ShapeDefinition DebrisListener::EdgeShape(float length) const {
    ShapeDefinition define;
    define.enableCollision = true;
    define.type = KeloPhysics::Shape::Type::Segment;
    // Radius and surface come from this material even if the piece itself has another one, so it
    // has to be set whenever pieces can collide.
    define.radius = collidingMaterialForDebris->collisionRadius;
    define.physicsMaterial = collidingMaterialForDebris->physicsMaterial;
    define.collisionGroup = static_cast<int16_t>(KeloPhysics::CollisionGroup::Bridge);
    define.layer = Layer::DebrisRoadEdge;
    define.recollisionType = KeloPhysics::RecollisionType::DistanceOnly;
    define.lengthX = length;
    return define;
}

void DebrisListener::SetPieceShape(EdgeHandle& piece) const {
    const ShapeHandleIndex index = piece.shapeHandleIndex;
    if (!index.isValid()) {
        // A reused edge that had no shape is in the world already and stays without one.
        if (!piece.isAddedToWorld()) piece.SetShape(CreateShapeAndHandle(EdgeShape(piece.length())));
        return;
    }
    // The shape is overwritten in place, which keeps its index. This also replaces the layer that
    // Reattach had set, and the index is then handed to the collision code as out of date.
    ReuseShapeAndHandle(index.Get(), EdgeShape(piece.length()));
    WorldOf(piece).collide->invalidateShapeIndices.insert(index);
}

std::vector<Rope*> DebrisListener::MaybeSplitRope(Edge& brokenEdge, float t, Edge& debrisOne, Edge& debrisTwo,
                                                  const std::vector<RopeNode>* srcNodes) {
    Rope* rope = brokenEdge.Object().GetBelow<Rope>();
    if (!rope) return {};
    // This may be the rope's own list, so both halves have to be copied before the rope is
    // destroyed.
    const std::vector<RopeNode>& nodes = srcNodes ? *srcNodes : rope->nodes;
    // Each half runs from an old node to the break: with t = 0.3, the first goes from 0 to 0.3 and
    // the second from 1 back to 0.3.
    const std::vector<Rope*> halves{&rope->CopyRopeFromTill(0.0f, t, debrisOne, nodes),
                                    &rope->CopyRopeFromTill(1.0f, t, debrisTwo, nodes)};
    // If the broken edge lives on as the first piece, its rope has to be destroyed here. Otherwise it goes
    // with the edge.
    if (&brokenEdge == &debrisOne) rope->Object().DestroyNow();
    return halves;
}

}  // namespace Kelo::Physics::Scene
