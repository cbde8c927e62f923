#pragma once

#include "physics/glue/listeners/DebrisListener.h"
#include "records/bridge/BridgeMaterialType.h"

class BridgeEdge;
class BridgeJoint;

namespace Kelo::Physics::Scene {

// Called by the physics world when an edge breaks. Creates the joints and edges that show the two pieces,
// remembers the first break for the player, and counts breaks for the run.
class BridgeEdgeListener : public DebrisListener {
    FIELDS(BridgeEdgeListener)
    // For debugging: if debug_notifyOnFirstBreak is set, the run ends after the first break. debug_edgeBroke
    // is true from that break until the end of its step.
    static inline bool debug_edgeBroke = false;

    float debrisSize = 0.5f;  // where an edge breaks: 0 is its first node, 1 its second
    MaterialPtr ropeOrCableMaterialForDebris;
    bool debug_notifyOnFirstBreak = false;

    BridgeEdgeListener() { collideDebrisEdges = true; }

    bool OnEdgeBroken(EdgeHandle& e) override;
    // Returns whether the world may remove the broken edge: false if it lives on as one of the pieces.
    bool CreateDebris(EdgeHandle& e, BridgeEdge& brokenEdge);

    static BridgeJoint* CreateBridgeJointFromNode(KeloPhysics::Node* node, float z);
    static BridgeEdge* CreateBridgeEdgeFromEdge(BridgeJoint* A, BridgeJoint* B,
                                                KeloPhysics::Edge* physicsEdge,
                                                BridgeMaterialType materialType);

  private:
    float BreakFraction(const EdgeHandle& e, const BridgeEdge& brokenEdge) const;
    static std::vector<KeloPhysics::Rope*> SplitRope(BridgeEdge& brokenEdge, float t, const Pieces& pieces,
                                                     const std::vector<KeloPhysics::RopeNode>& ropeNodes);
    // `isReused`: the broken edge lives on as the first piece, see DebrisListener::reuseOriginalEdge.
    void ShowPieces(const Pieces& pieces, BridgeEdge& brokenEdge, bool isReused,
                    const std::vector<KeloPhysics::Rope*>& ropes) const;
};

}  // namespace Kelo::Physics::Scene
