/*
 * Decides whether a bridge breaks the placement rules, testing the joints first and then the
 * edges, and stops at the first offender. It reads the global lists of joints and edges, so the
 * answer holds for the bridge as it stands at the call.
 */
#include "online/WorkshopSubmit.h"

#include <algorithm>

#include "bridge/BridgeMaterial.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "game/GameSettings.h"

namespace {

// Inactive joints and anchors pass untested, whatever they overlap.
bool StandsIllegally(const BridgeJoint& joint) {
    return joint.IsActive() && !joint.m_IsAnchor &&
           (BridgeJoints::JointOverlapsOtherJoints(joint, GameSettings::NodeDiameter()) ||
            BridgeJoints::NodeLocationOverlapsBlockingPolygonShape(joint.Position()));
}

bool LiesIllegally(const BridgeEdge& edge) {
    // The overlap test needs the radius from the edge's material, so an edge without one counts as
    // legal instead of dereferencing null.
    if (!edge.IsActive() || !edge.m_Material || !edge.m_Material->m_EdgeMaterial) return false;
    return BridgeEdges::EdgeLocationOverlapsBlockingPolygonShape(
        edge.m_JointA->Position(), edge.m_JointB->Position(), edge.m_Material->m_MaterialType,
        edge.m_Material->m_EdgeMaterial->collisionRadius);
}

}  // namespace

bool WorkshopSubmit::BridgeHasIllegalNodePlacement() {
    const auto& joints = BridgeJoints::m_Joints;
    const auto& edges = BridgeEdges::m_Edges;
    return std::any_of(joints.begin(), joints.end(),
                       [](const BridgeJoint* joint) { return StandsIllegally(*joint); }) ||
           std::any_of(edges.begin(), edges.end(),
                       [](const BridgeEdge* edge) { return LiesIllegally(*edge); });
}
