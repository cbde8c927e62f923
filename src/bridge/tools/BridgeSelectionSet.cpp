/*
 * Keeps the selection in two static lists and adds, toggles, prices or deletes what is in them.
 * Clicks, rectangles and paths end in SelectJoint and SelectEdge, which keep duplicates out.
 * Joints are also told when they get selected or deselected, whereas edges are merely listed.
 */
#include "bridge/tools/BridgeSelectionSet.h"

#include <algorithm>

#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/tools/BridgeActions.h"
#include "engine/scene/SceneObject.h"
#include "game/GameSettings.h"
#include "physics/math/UtilsGeometry.h"

using engine::Vector3;

bool BridgeSelectionSet::ContainsJoint(const BridgeJoint* joint) {
    return std::any_of(m_Joints.begin(), m_Joints.end(), [&](const auto& own) { return own.Get() == joint; });
}

bool BridgeSelectionSet::ContainsEdge(const BridgeEdge* edge) {
    return std::any_of(m_Edges.begin(), m_Edges.end(), [&](const auto& own) { return own.Get() == edge; });
}

void BridgeSelectionSet::SelectJoint(BridgeJoint* joint) {
    // Besides avoiding a second entry, this keeps Select from being called again on a joint that
    // is already selected.
    if (ContainsJoint(joint)) return;
    m_Joints.emplace_back(joint);
    joint->Select();
}

void BridgeSelectionSet::SelectEdge(BridgeEdge* edge) {
    if (!ContainsEdge(edge)) m_Edges.emplace_back(edge);
}

// The joints at the far ends of these edges are not selected along with them.
void BridgeSelectionSet::SelectJointAndConnectedEdges(BridgeJoint* joint) {
    SelectJoint(joint);
    for (BridgeEdge* edge : BridgeEdges::GetEdgesConnectedToJoint(joint)) SelectEdge(edge);
}

void BridgeSelectionSet::DeSelectJoint(BridgeJoint* joint) {
    // The joint has already left the list when its DeSelect runs. For a joint that wasn't
    // selected, Remove does nothing, but DeSelect is still called.
    Remove(joint);
    joint->DeSelect();
}

// The result tells whether an edge was hit, not whether it is selected now: toggling an edge off
// returns true as well.
bool BridgeSelectionSet::TrySelectEdge(engine::Vector2 screenPos, bool toggle) {
    BridgeEdge* edge = BridgeEdges::GetClosestEdgeIntersectingScreenPos(screenPos);
    if (!edge) return false;
    if (toggle && ContainsEdge(edge))
        Remove(edge);
    else
        SelectEdge(edge);
    return true;
}

void BridgeSelectionSet::SelectAllInRect(const engine::Rect& rect, bool toggle) {
    for (BridgeJoint* joint : BridgeJoints::CollectJointsInRect(rect)) {
        // Toggling a joint off leaves its connected edges selected. Edges in the rectangle are
        // only ever added, whatever `toggle` says.
        if (toggle && ContainsJoint(joint))
            DeSelectJoint(joint);
        else
            SelectJointAndConnectedEdges(joint);
    }
    for (BridgeEdge* edge : BridgeEdges::CollectEdgesInRect(rect)) SelectEdge(edge);
}

void BridgeSelectionSet::SelectAllInPath(Vector3 from, Vector3 to) {
    // Joints are tested in space, as spheres with the node radius, but edges only in the xy plane,
    // as lines without thickness. Inactive pieces are skipped in both loops.
    for (BridgeJoint* joint : BridgeJoints::m_Joints)
        if (joint->IsActive() &&
            Utils::LineSegmentIntersectsSphere(from, to, joint->Position(), GameSettings::NodeRadius()))
            SelectJointAndConnectedEdges(joint);
    for (BridgeEdge* edge : BridgeEdges::m_Edges)
        if (edge->IsActive() &&
            Utils::LineSegmentsIntersect(from.XY(), to.XY(), edge->m_JointA->Position().XY(),
                                         edge->m_JointB->Position().XY()))
            SelectEdge(edge);
}

void BridgeSelectionSet::Remove(const BridgeJoint* joint) {
    std::erase_if(m_Joints, [&](const auto& own) { return own.Get() == joint; });
}

void BridgeSelectionSet::Remove(const BridgeEdge* edge) {
    std::erase_if(m_Edges, [&](const auto& own) { return own.Get() == edge; });
}

void BridgeSelectionSet::CancelSelection() {
    // Walks over a copy of the list, so that a change to m_Joints during DeSelect can't invalidate
    // the loop.
    for (const auto& joint : std::vector<engine::Ref<BridgeJoint>>(m_Joints))
        if (joint) joint->DeSelect();
    m_Joints.clear();
    m_Edges.clear();
}

float BridgeSelectionSet::GetCost() {
    float cost = 0.0f;
    // Edges that were disabled can still be listed here, but they add nothing to the cost.
    for (const auto& edge : m_Edges)
        if (edge && edge->IsActive()) cost += edge->GetCost();
    return cost;
}

void BridgeSelectionSet::DeleteSelectionSet() {
    // Recording encloses the whole deletion, including the orphaned joints, so any further step
    // that records actions belongs before FlushRecording.
    BridgeActions::StartRecording();
    for (const auto& edge : m_Edges)
        if (edge) edge->ForceDisable();
    for (const auto& joint : m_Joints) {
        // Anchors stay active and are not recorded as deleted, even when they are selected.
        if (!joint || joint->m_IsAnchor) continue;
        joint->Object().SetActive(false);
        BridgeActions::Delete(*joint);
    }
    BridgeEdges::UpdateManual();
    BridgeJoints::DeleteOrphanedJoints();
    BridgeActions::FlushRecording();
}
