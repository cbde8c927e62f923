/*
 * Keeps the bridge's joints, edges and pistons in step with the physics nodes while hydraulics
 * open and close split joints. A split creates a joint and stores it in the new node's userData,
 * through which later calls get from a node to its joint. A reattached edge then moves to the
 * other node's joint, along with its piston's ends and the cap colours. Nodes that merge early
 * flash at once and are remembered, so that the end of the phase doesn't flash them again. That
 * end also records which joints stand open or, with all pistons back, looks for one that didn't
 * close.
 */
#include "sim/hydraulics/HydraulicsListener.h"

#include <algorithm>
#include <cmath>

#include "bridge/actuators/Piston.h"
#include "bridge/actuators/Pistons.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJointFlash.h"
#include "bridge/joints/BridgeJoints.h"
#include "engine/content/FieldValues.h"
#include "engine/render/MeshRenderer.h"
#include "foundation/scene/Visibility.h"
#include "foundation/utils/Utils.h"
#include "physics/bodies/EdgeHandle.h"
#include "physics/bodies/Node.h"
#include "physics/bodies/NodeHandle.h"
#include "physics/glue/Edge.h"
#include "physics/joints/HydraulicController.h"
#include "physics/joints/Hydraulics.h"
#include "physics/joints/NodeMergeMonitor.h"
#include "sim/GameStateSim.h"

using engine::MeshRenderer;
using engine::Vector3;

FIELDS_OF_DERIVED(HydraulicsListener, Kelo::Physics::HydraulicListener)

namespace {

// Null if the node has no user data or if it isn't a joint, so callers have to check.
BridgeJoint* JointOf(const KeloPhysics::Node& node) {
    return dynamic_cast<BridgeJoint*>(node.userData.Get());
}

void CopyColor(const MeshRenderer* from, MeshRenderer* to) {
    if (from && from->m_Material && to) to->OwnMaterial().m_Color = from->m_Material->m_Color;
}

void SetScale(engine::SceneObject* object, float scale) {
    if (object) object->transform.SetLocalScale({scale, scale, scale});
}

// Moves a piston's end to the new joint, and shows its bolt there, unless another piston's bolt is already
// shown.
void MovePinion(engine::Ref<BridgeJoint>& joint, engine::SceneObject* pinion, BridgeJoint& oldJoint,
                BridgeJoint& newJoint) {
    // Called for both ends of the piston; only an end that sits on the old joint moves.
    if (joint.Get() != &oldJoint) return;
    joint = &newJoint;
    if (!pinion || Pistons::PinionIsActiveOnJoint(&newJoint)) return;
    SetVisible(pinion, true);
    if (newJoint.m_Cap) pinion->transform.SetLocalScale(newJoint.m_Cap->transform.LocalScale());
}

const MeshRenderer* PartOfTripleCap(const BridgeJoint& joint, SplitJointPart part) {
    switch (part) {
        case SplitJointPart::A:
            return joint.m_CapMeshRendererTripleA;
        case SplitJointPart::B:
            return joint.m_CapMeshRendererTripleB;
        case SplitJointPart::C:
            return joint.m_CapMeshRendererTripleC;
        default:
            return nullptr;
    }
}

// Returns true only if a flash was started here. OnNodesMergedEarly remembers just those nodes, so
// the others get another try when the phase completes.
bool FlashJointOf(const KeloPhysics::Node& node) {
    const BridgeJoint* joint = JointOf(node);
    if (!joint || !joint->IsActive() || !joint->m_BridgeJointFlash || joint->m_BridgeJointFlash->IsFlashing())
        return false;
    joint->m_BridgeJointFlash->Flash();
    return true;
}

// Whether all pistons have the length that they were built with. Then the bridge should have its original
// shape again, with all split joints closed.
bool ArePistonsBack() {
    const Kelo::Physics::HydraulicController* controller = Kelo::Physics::HydraulicController::instance();
    return controller && std::ranges::none_of(Pistons::m_Pistons, [&](const Piston* piston) {
               const KeloPhysics::Edge* edge = piston->m_Edge ? piston->m_Edge->m_PhysicsEdge.Get() : nullptr;
               const Kelo::Physics::Hydraulics* hydraulics =
                   edge && edge->handle ? controller->GetHydro(*edge->handle) : nullptr;
               // Pistons without a physics edge or hydraulics count as back. With a built length
               // of 2 m, 2.0005 m is still back, but 2.002 m is not.
               return hydraulics && std::fabs(hydraulics->edge->length() - hydraulics->baseLength) > 0.001f;
           });
}

// The largest gap between parts of the joint that aren't connected, in metres.
float GapOf(const BridgeJoint& joint) {
    if (!joint.m_PhysicsNode) return 0.0f;
    float gap = 0.0f;
    const auto& parts = joint.m_PhysicsNode->newSplitParts_forHydraulicsOnly;
    // Visits each pair in both orders, which doesn't change the maximum. Unconnected parts that
    // are 0.1, 0.2 and 0.3 m from each other give 0.3.
    for (const KeloPhysics::Node* a : parts)
        for (const KeloPhysics::Node* b : parts) {
            const bool areThere = a && b && a != b && a->isAddedToWorld() && b->isAddedToWorld();
            if (areThere && !Kelo::Physics::NodeMergeMonitor::IsPairConnected(*a->handle, *b->handle))
                gap = std::max(gap, Distance(a->pos(), b->pos()));
        }
    return gap;
}

HydraulicsListener::UnclosedJoint FindUnclosedJoint() {
    // In metres. Parts that are further apart may be meant to stay open. But a joint that was open while
    // pistons were away should have come back with them.
    constexpr float MaxGap = 0.5f;
    HydraulicsListener::UnclosedJoint widest;
    for (const BridgeJoint* joint : BridgeJoints::GetSplitjoints()) {
        const float gap = GapOf(*joint);
        const bool wasOpen = std::ranges::count(HydraulicsListener::m_OpenedJoints, joint->m_Guid) > 0;
        // A gap of 0 never gets in, as the widest starts at 0. After a gap of 0.2, one of 0.8
        // replaces it only if that joint was recorded as open; otherwise 0.2 stays.
        if (gap > widest.m_Gap && (gap <= MaxGap || wasOpen)) widest = {joint->m_Guid, gap};
    }
    return widest;
}

void RememberOpenedJoints() {
    // A joint that is open at the end of several phases is added each time. FindUnclosedJoint only
    // asks whether its guid occurs at all.
    for (const BridgeJoint* joint : BridgeJoints::GetSplitjoints())
        if (GapOf(*joint) > 0.0f) HydraulicsListener::m_OpenedJoints.push_back(joint->m_Guid);
}

bool HasBrokenOrEnded() {
    return GameStateSim::m_NumBridgeBreaks > 0 || !GameStateSim::IsSimulatingWithoutPassOrFail();
}

}  // namespace

void HydraulicsListener::OnNodeSplit(KeloPhysics::Node& source, KeloPhysics::Node& added) {
    const BridgeJoint* sourceJoint = JointOf(source);
    if (!sourceJoint) return;
    const Kelo::Math::Vec2 position = added.pos();
    // The physics works in two dimensions, so the depth comes from the source joint.
    BridgeJoint* joint = BridgeJoints::CreateJoint({position.x, position.y, sourceJoint->Position().z},
                                                   Utils::GenerateUniqueId());
    if (!joint) return;
    joint->m_PhysicsNode = &added;
    SetVisible(joint->m_FX, false);
    SetVisible(joint->m_Cap, IsVisible(sourceJoint->m_Cap));
    // A little smaller, so that caps in one position don't flicker through each other.
    SetScale(joint->m_Cap, 0.999f);
    if (IsVisible(sourceJoint->m_CapMeshDouble))
        CopyColor(sourceJoint->m_CapMeshRendererDoubleB, joint->m_CapMeshRendererSingle);
    // From here on JointOf finds the new joint by its node. If an early return above skips this,
    // the later calls find no joint and pass over the node.
    added.userData = joint;
}

void HydraulicsListener::OnNodeJointNeverTriggered(KeloPhysics::Node& removed, KeloPhysics::Node& existing) {
    if (removed.userData && existing.userData)
        if (BridgeJoint* joint = JointOf(removed)) joint->Object().SetActive(false);
}

void HydraulicsListener::OnEdgeReattached(KeloPhysics::Edge& edge, KeloPhysics::Node& oldNode,
                                          KeloPhysics::Node& newNode) {
    BridgeJoint* oldJoint = JointOf(oldNode);
    BridgeJoint* newJoint = JointOf(newNode);
    auto* bridgeEdge = dynamic_cast<BridgeEdge*>(edge.userData.Get());
    if (!oldJoint || !newJoint || !bridgeEdge) return;
    // Both ends are redirected before the old joint's cap is checked, so that the check comes when
    // this edge has already left.
    if (bridgeEdge->m_JointA.Get() == oldJoint) bridgeEdge->m_JointA = newJoint;
    if (bridgeEdge->m_JointB.Get() == oldJoint) bridgeEdge->m_JointB = newJoint;

    oldJoint->HideCapIfNoConnectedEdges();
    if (!IsVisible(oldJoint->m_Cap)) {
        // With the old cap gone, nothing overlaps any more, so the slightly reduced size from
        // OnNodeSplit is undone.
        SetScale(newJoint->m_Cap, 1.0f);
        CopyColor(oldJoint->m_CapMeshRendererSingle, newJoint->m_CapMeshRendererSingle);
    }
    if (Piston* piston = bridgeEdge->IsPiston() ? Pistons::GetPistonOnEdge(bridgeEdge) : nullptr) {
        MovePinion(piston->m_JointA, piston->m_PinionA, *oldJoint, *newJoint);
        MovePinion(piston->m_JointB, piston->m_PinionB, *oldJoint, *newJoint);
    }
    if (IsVisible(oldJoint->m_CapMeshTriple) && !newJoint->m_IsSplit) {
        // The edge already points to the new joint here, so this tells which of its ends moved.
        // That end's part picks the colour from the old joint's triple cap.
        const bool atA = bridgeEdge->m_JointA.Get() == newJoint;
        CopyColor(PartOfTripleCap(*oldJoint, atA ? bridgeEdge->m_JointAPart : bridgeEdge->m_JointBPart),
                  newJoint->m_CapMeshRendererSingle);
    }
}

void HydraulicsListener::OnPhaseStart() {
    nodesMergedEarly.clear();
    // Forgets the previous phase's result, but keeps it once the bridge has broken or the run is
    // decided.
    if (!HasBrokenOrEnded()) m_UnclosedJoint = {};
}

void HydraulicsListener::OnPhaseComplete(const std::vector<KeloPhysics::Node*>& mergedNodes) {
    for (KeloPhysics::Node* node : mergedNodes) {
        const auto isNode = [&](const auto& early) { return early.Get() == node; };
        if (std::ranges::none_of(nodesMergedEarly, isNode)) FlashJointOf(*node);
    }
    nodesMergedEarly.clear();
    // If a joint is 0.8 m open while pistons are away, it is recorded here. When a later phase
    // brings them back and the gap is still 0.8, the joint is reported although it exceeds MaxGap.
    if (!ArePistonsBack())
        RememberOpenedJoints();
    else if (!HasBrokenOrEnded())
        m_UnclosedJoint = FindUnclosedJoint();
}

void HydraulicsListener::OnNodesMergedEarly(KeloPhysics::Node& a, KeloPhysics::Node& b) {
    for (KeloPhysics::Node* node : {&a, &b})
        if (FlashJointOf(*node)) nodesMergedEarly.emplace_back(node);
}

void HydraulicsListener::ClearAndReset() {
    // Leaves the unclosed joint and the opened joints alone, since they belong to the run and not
    // to a phase.
    nodesMergedEarly.clear();
}
