/*
 * Searches the bridge for the first breach of the building rules: it tests the joints one by one,
 * then the edges, and stops at the first hit. The position found is the only result, and IsIllegal
 * just asks whether there was one. Nothing is cached, so each call tests the bridge as it is now.
 */
#include "bridge/NodePlacement.h"

#include <limits>

#include "bridge/BridgeMaterial.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "foundation/GameSettings.h"

namespace {

// Marks "nothing found". IsIllegal compares only x with it, so no real joint may have this
// coordinate.
constexpr float Nowhere = std::numeric_limits<float>::max();

bool IsInsideObstacle(const BridgeJoint& joint) {
    return joint.IsActive() && !joint.m_IsAnchor &&
           BridgeJoints::NodeLocationOverlapsBlockingPolygonShape(joint.Position());
}

// The test needs the collision radius of the edge's material, so an edge without one counts as
// legal.
bool CrossesObstacle(const BridgeEdge& edge) {
    if (!edge.IsActive() || !edge.m_Material || !edge.m_Material->m_EdgeMaterial) return false;
    return BridgeEdges::EdgeLocationOverlapsBlockingPolygonShape(
        edge.m_JointA->Position(), edge.m_JointB->Position(), edge.m_Material->m_MaterialType,
        edge.m_Material->m_EdgeMaterial->collisionRadius);
}

}  // namespace

bool NodePlacement::IsIllegal() {
    return FirstIllegalPosition().x != Nowhere;
}

bool NodePlacement::OverlapsOtherJoint(const BridgeJoint& joint) {
    return joint.IsActive() && !joint.m_IsAnchor &&
           BridgeJoints::JointOverlapsOtherJoints(joint, GameSettings::NodeDiameter());
}

engine::Vector3 NodePlacement::FirstIllegalPosition() {
    for (const BridgeJoint* joint : BridgeJoints::m_Joints)
        if (OverlapsOtherJoint(*joint) || IsInsideObstacle(*joint)) return joint->Position();
    // An edge is reported by its midpoint: ends at x = 2 and x = 6 give x = 4.
    for (const BridgeEdge* edge : BridgeEdges::m_Edges)
        if (CrossesObstacle(*edge)) return (edge->m_JointA->Position() + edge->m_JointB->Position()) / 2.0f;
    return {Nowhere, Nowhere, Nowhere};
}
