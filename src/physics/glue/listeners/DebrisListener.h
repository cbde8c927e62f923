#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "physics/glue/listeners/ListenerBase.h"
#include "physics/world/Definitions.h"
#include "physics/world/IEdgeBreakListener.h"
#include "physics/world/WorldObjectImpl.h"

namespace KeloPhysics {
class Edge;
class Node;
class Rope;
struct EdgeMaterial;
struct RopeNode;
}  // namespace KeloPhysics

namespace Kelo::Physics::Scene {

// The base of listeners that let edges break. A broken edge falls apart into two shorter edges, each of which
// stays attached to one of the old nodes.
class DebrisListener : public ListenerBase, public IEdgeBreakListener {
    FIELDS(DebrisListener)
    using MaterialPtr = std::shared_ptr<const KeloPhysics::EdgeMaterial>;

    bool allowBreaking = true;
    bool collideDebrisNodes = false;
    float debrisNodeRadius = 0.12f;
    std::shared_ptr<const KeloPhysics::SurfaceMaterial> debrisNodePhysicsMaterial;
    float debrisNodeBaseMass = 0.1f;
    bool collideDebrisEdges = false;  // only pieces of edges that collided before
    MaterialPtr collidingMaterialForDebris;
    MaterialPtr nonCollidingMaterialForDebris;
    MaterialPtr springMaterialForDebris;
    // The broken edge lives on as its own first piece instead of leaving the world.
    bool reuseOriginalEdge = false;

  protected:
    // The first piece is attached to the first node of the broken edge, the second piece to the second node.
    struct Pieces {
        NodePtr breakNodes[2];  // the new nodes at the break
        EdgePtr edges[2];
        KeloPhysics::Edge* SceneEdge(int i) const;
        KeloPhysics::Node* SceneNode(int i) const;
    };

    // Breaks the edge at the fraction `t` of its length, 0 to 1. Returns nothing when the world has no room
    // for the pieces; the edge then just vanishes.
    std::optional<Pieces> BreakApart(EdgeHandle& e, float t, float nodeMass, const MaterialPtr& material);
    MaterialPtr DebrisMaterialOf(const EdgeHandle& e) const;
    // Whether the world may remove the broken edge. It has to keep one that lives on as a piece.
    bool CanRemove(const EdgeHandle& e, const std::optional<Pieces>& pieces) const;

    // Gives each piece its part of the rope, if there is one. Uses the rope's own points when none are given.
    static std::vector<KeloPhysics::Rope*> MaybeSplitRope(KeloPhysics::Edge& brokenEdge, float t,
                                                          KeloPhysics::Edge& debrisOne,
                                                          KeloPhysics::Edge& debrisTwo,
                                                          const std::vector<KeloPhysics::RopeNode>* srcNodes);

  private:
    bool IsColliding(const EdgeHandle& e) const;
    NodePtr CreateBreakNode(const EdgeHandle& e, float t, float mass);
    bool CanReuse(const EdgeHandle& e, const NodeHandle& newNode) const;
    void Reattach(EdgeHandle& e, const NodePtr& newNode, const EdgeDefinition& define) const;
    ShapeDefinition EdgeShape(float length) const;
    void SetPieceShape(EdgeHandle& piece) const;
};

}  // namespace Kelo::Physics::Scene
