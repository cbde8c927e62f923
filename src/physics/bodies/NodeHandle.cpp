/*
 * Keeps the numbers of a joint reachable in the same way inside and outside a world. The accessors
 * pick the world's arrays or the handle's own fields, so the other methods need not know which are
 * in use. Mass and the kinematic flag together decide the inverse mass, which is what the solver
 * record holds.
 */
#include "physics/bodies/NodeHandle.h"

#include <ranges>

#include "physics/bodies/EdgeHandle.h"
#include "physics/world/WorldRecords.h"

namespace Kelo::Physics {

using Kelo::Math::Vec2;
using KeloPhysics::MotionType;
using Solver::SolverNode;

NodePtr NodeHandle::Create(MotionType motionType, float mass, Vec2 position, Vec2 velocityDisplacement) {
    const NodePtr node = std::make_shared<NodeHandle>();
    node->m_IsKinematic = motionType == MotionType::Kinematic;
    // SetMass reads the kinematic flag, so the flag has to be set before.
    node->SetMass(mass);
    // The velocity comes last, because SetMass has taken it from a kinematic node, which may have one.
    node->m_RecordOutsideWorld.pos = node->m_OldPosOutsideWorld = position;
    node->m_RecordOutsideWorld.vel = velocityDisplacement;
    return node;
}

NodePtr NodeHandle::Create(const NodeDefinition& define, const NodeShapeDefinition& shapeDefine,
                           Vec2 position) {
    const NodePtr node =
        Create(define.isKinematic ? MotionType::Kinematic : MotionType::Dynamic, define.mass, position);
    if (shapeDefine.enableCollision) node->SetShape(CreateShapeAndHandle(shapeDefine));
    return node;
}

void NodeHandle::DestroyNode(const NodePtr& node) {
    // A copy is walked, because removing an edge from the world may change the node's own list.
    const std::vector<EdgePtr> attached = node->edges;
    for (const EdgePtr& edge : std::views::reverse(attached)) {
        if (!edge->isAddedToWorld()) continue;
        edge->world->RemoveEdge(edge);
        KeloPhysics::WorldRecords::DestroyEdge(*edge);
    }
    node->ReleaseShape();
    node->edges.clear();
}

// The reference points into an array of the world, so do not keep it while nodes join or leave.
SolverNode& NodeHandle::solverNode() {
    return world ? world->solverNodesAL.Data()[worldIdx] : m_RecordOutsideWorld;
}

const SolverNode& NodeHandle::solverNode() const {
    return world ? world->solverNodesAL.Data()[worldIdx] : m_RecordOutsideWorld;
}

Vec2& NodeHandle::oldPos() {
    return world ? world->oldNodePositions.Data()[worldIdx] : m_OldPosOutsideWorld;
}

float NodeHandle::mass() const {
    const float invMass = solverNode().invMass;
    return invMass == 0.0f ? 0.0f : 1.0f / invMass;
}

void NodeHandle::SetMass(float mass) {
    // The mass is remembered even for a kinematic node, so that SetKinematic(false) can bring it
    // back.
    m_MassWhenDynamic = mass;
    SolverNode& record = solverNode();
    const float oldInvMass = record.invMass;
    // A dynamic node of mass 4 gets an inverse mass of 0.25 and full gravity. A fixed one gets 0
    // for both and loses its velocity.
    if (mass >= 1e-6f && !m_IsKinematic) {
        record.invMass = 1.0f / mass;
        record.gravityScale = 1.0f;
    } else {
        record.invMass = record.gravityScale = 0.0f;
        record.vel = Vec2::zero;
    }
    // Edges in the world are marked only if the inverse mass really changed, so setting the same
    // mass again costs them nothing.
    if (!world || record.invMass == oldInvMass) return;
    for (const EdgePtr& edge : edges) world->AddDirtyEdge(*edge);
}

void NodeHandle::SetKinematic(bool isKinematic) {
    m_IsKinematic = isKinematic;
    SetMass(m_MassWhenDynamic);
}

void NodeHandle::SetWorldAndIndex(KeloPhysics::WorldRecords* newWorld, int index) {
    WorldObjectImpl::SetWorldAndIndex(newWorld, index);
    // The shape refers to its node by index, so it has to follow whenever the node gets another
    // one.
    if (shapeHandleIndex.isValid()) shapeHandleIndex.Get().nodeIdx = worldIdx;
}

}  // namespace Kelo::Physics
