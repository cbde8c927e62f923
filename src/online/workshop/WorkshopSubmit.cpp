#include "online/workshop/WorkshopSubmit.h"

#include <algorithm>
#include <limits>

#include "bridge/BridgeMaterial.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "game/GameSettings.h"
#include "sim/vehicles/Vehicles.h"

namespace {

constexpr float Nowhere = std::numeric_limits<float>::max();

bool StandsIllegally(const BridgeJoint& joint) {
    return joint.IsActive() && !joint.m_IsAnchor &&
           (BridgeJoints::JointOverlapsOtherJoints(joint, GameSettings::NodeDiameter()) ||
            BridgeJoints::NodeLocationOverlapsBlockingPolygonShape(joint.Position()));
}

bool LiesIllegally(const BridgeEdge& edge) {
    if (!edge.IsActive() || !edge.m_Material || !edge.m_Material->m_EdgeMaterial) return false;
    return BridgeEdges::EdgeLocationOverlapsBlockingPolygonShape(
        edge.m_JointA->Position(), edge.m_JointB->Position(), edge.m_Material->m_MaterialType,
        edge.m_Material->m_EdgeMaterial->collisionRadius);
}

}  // namespace

void WorkshopSubmit::Reset() {
    Deserialize({});
}

WorkshopProxy WorkshopSubmit::Serialize() {
    WorkshopProxy proxy;
    proxy.m_Id = m_Id;
    proxy.m_LeaderboardId = m_LeaderboardId;
    proxy.m_Title = m_Title;
    proxy.m_Description = m_Description;
    proxy.m_Tags = m_Tags;
    proxy.m_AutoPlay = m_AutoPlay;
    return proxy;
}

void WorkshopSubmit::Deserialize(const WorkshopProxy& proxy) {
    m_Id = proxy.m_Id;
    m_LeaderboardId = proxy.m_LeaderboardId;
    m_Title = proxy.m_Title;
    m_Description = proxy.m_Description;
    m_Tags = proxy.m_Tags;
    m_AutoPlay = proxy.m_AutoPlay;
}

bool WorkshopSubmit::VehiclesInLevel() {
    return Vehicles::m_Vehicles.begin() != Vehicles::m_Vehicles.end();
}

bool WorkshopSubmit::BridgeInLevel() {
    const auto& edges = BridgeEdges::m_Edges;
    return std::any_of(edges.begin(), edges.end(), [](const BridgeEdge* edge) { return edge->IsActive(); });
}

bool WorkshopSubmit::BridgeHasIllegalNodePlacement() {
    return GetFirstIllegalNodeOrEdgePosition().x != Nowhere;
}

engine::Vector3 WorkshopSubmit::GetFirstIllegalNodeOrEdgePosition() {
    for (const BridgeJoint* joint : BridgeJoints::m_Joints)
        if (StandsIllegally(*joint)) return joint->Position();
    for (const BridgeEdge* edge : BridgeEdges::m_Edges)
        if (LiesIllegally(*edge)) return (edge->m_JointA->Position() + edge->m_JointB->Position()) / 2.0f;
    return {Nowhere, Nowhere, Nowhere};
}
