#pragma once

#include "physics/glue/listeners/DebrisListener.h"
#include "records/bridge/BridgeMaterialType.h"

class BridgeEdge;
class BridgeJoint;

namespace Kelo::Physics::Scene {

// Lets the player's bridge break: the run hears of it, and the pieces become joints and edges of the bridge.
class BridgeEdgeListener : public DebrisListener {
    FIELDS(BridgeEdgeListener)
    // Set by a break, once, for who wants to stop there.
    static inline bool debug_edgeBroke = false;

    float debrisSize = 0.5f;  // where on its length an edge breaks
    MaterialPtr ropeOrCableMaterialForDebris;
    bool debug_notifyOnFirstBreak = false;

    BridgeEdgeListener() { collideDebrisEdges = true; }

    bool OnEdgeBroken(EdgeHandle& e) override;
    // False when the broken edge itself is one of the pieces.
    bool CreateDebris(EdgeHandle& e, BridgeEdge& brokenEdge);

    static BridgeJoint* CreateBridgeJointFromNode(KeloPhysics::Node* node, float z);
    static BridgeEdge* CreateBridgeEdgeFromEdge(BridgeJoint* A, BridgeJoint* B,
                                                KeloPhysics::Edge* physicsEdge,
                                                BridgeMaterialType materialType);

  private:
    float BreakPoint(const EdgeHandle& e, const BridgeEdge& brokenEdge) const;
    void ShowPieces(const Pieces& pieces, BridgeEdge& brokenEdge, bool isReused,
                    const std::vector<KeloPhysics::Rope*>& ropes) const;
};

}  // namespace Kelo::Physics::Scene
