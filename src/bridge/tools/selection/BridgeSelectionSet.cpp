/*
 * Keeps the joints and edges that the player has selected, and measures, deletes, copies or cuts
 * them as a group. Selected joints and edges are held in two lists, and each edge also carries a
 * flag that has to agree with its list. Clicks, rectangles and paths all end in the same small add
 * and remove methods, which keep duplicates out. Copying reads the set and leaves it as it is,
 * while deleting first widens it by the edges of selected joints and finally empties it.
 */
#include "bridge/tools/selection/BridgeSelectionSet.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/tools/clipboard/ClipboardManager.h"
#include "bridge/tools/history/BridgeActions.h"
#include "engine/render/Renderer.h"
#include "engine/scene/SceneObject.h"
#include "foundation/GameSettings.h"
#include "physics/math/UtilsGeometry.h"
#include "progress/CampaignTutorial.h"
#include "view/GameUIBase.h"
#include "view/audio/InterfaceAudio.h"

using engine::Vector2;
using engine::Vector3;

namespace {

template <class Piece>
bool ContainsPiece(const std::vector<engine::Ref<Piece>>& set, const Piece* piece) {
    return std::ranges::any_of(set, [&](const auto& selected) { return selected.Get() == piece; });
}

}  // namespace

bool BridgeSelectionSet::ContainsJoint(const BridgeJoint* joint) {
    return ContainsPiece(m_Joints, joint);
}

// Reads the flag instead of searching the list, so code that changes `m_Edges` must set or clear
// the flag in the same step. Null counts as not selected.
bool BridgeSelectionSet::ContainsEdge(const BridgeEdge* edge) {
    return edge && edge->m_IsInSelectionSet;  // asked for each edge in each frame
}

float BridgeSelectionSet::GetCost() {
    float cost = 0.0f;
    for (const BridgeEdge* edge : m_Edges)
        if (edge->IsActive()) cost += edge->GetCost();
    return cost;
}

// Averages the positions of the selected joints and of both ends of each selected edge, then snaps
// the result to the grid. An end counts once per edge, and once more if its joint is selected.
// With a joint at x = 0 and an edge from it to x = 4, the average is (0 + 0 + 4) / 3 = 1.33 before
// snapping. The early return avoids a division by zero.
Vector2 BridgeSelectionSet::CalculateSelectSetCenter() {
    if (IsEmpty()) return {};
    Vector3 sum;
    for (const BridgeJoint* joint : m_Joints) sum += joint->Position();
    for (const BridgeEdge* edge : m_Edges) sum += edge->m_JointA->Position() + edge->m_JointB->Position();
    return GameUIBase::SnapPosToGrid(sum / static_cast<float>(m_Joints.size() + 2 * m_Edges.size())).XY();
}

void BridgeSelectionSet::AddJoint(BridgeJoint* joint) {
    if (ContainsJoint(joint)) return;
    joint->Select();
    m_Joints.emplace_back(joint);
}

void BridgeSelectionSet::AddEdge(BridgeEdge* edge) {
    // The exchange sets the flag and returns its old value, so an edge that is already in the set
    // isn't listed twice.
    if (!std::exchange(edge->m_IsInSelectionSet, true)) m_Edges.emplace_back(edge);
}

// Only takes the joint off the list. DeSelectJoint also resets the joint's own selected state.
void BridgeSelectionSet::RemoveJoint(const BridgeJoint* joint) {
    std::erase_if(m_Joints, [&](const auto& selected) { return selected.Get() == joint; });
}

void BridgeSelectionSet::RemoveEdge(const BridgeEdge* edge) {
    const auto selected = std::ranges::find(m_Edges, edge, &engine::Ref<BridgeEdge>::Get);
    if (selected == m_Edges.end()) return;
    (*selected)->m_IsInSelectionSet = false;
    m_Edges.erase(selected);
}

void BridgeSelectionSet::SelectJointAndConnectedEdges(BridgeJoint* joint) {
    // AddJoint returns early for a joint that is already in the set, so this call is what reaches
    // such a joint.
    joint->Select();
    AddJoint(joint);
    for (BridgeEdge* edge : BridgeEdges::GetEdgesConnectedToJoint(joint)) AddEdge(edge);
}

void BridgeSelectionSet::DeSelectJoint(BridgeJoint* joint) {
    joint->DeSelect();
    RemoveJoint(joint);
}

void BridgeSelectionSet::DeSelectAllJoints() {
    for (BridgeJoint* joint : m_Joints) joint->DeSelect();
    m_Joints.clear();
}

void BridgeSelectionSet::DeSelectAllEdges() {
    for (BridgeEdge* edge : m_Edges) edge->m_IsInSelectionSet = false;
    m_Edges.clear();
}

void BridgeSelectionSet::CancelSelection() {
    DeSelectAllJoints();
    DeSelectAllEdges();
}

void BridgeSelectionSet::TrySelectEdge(Vector2 screenPos, bool toggle) {
    BridgeEdge* edge = BridgeEdges::GetClosestEdgeIntersectingScreenPos(screenPos);
    if (!edge) return;
    if (toggle && ContainsEdge(edge)) return DeSelectEdge(edge);
    SelectEdge(edge);
    InterfaceAudio::Play("ui_build_select");
}

void BridgeSelectionSet::SelectAllInRect(engine::Rect rect, bool invert) {
    CampaignTutorial::MaybeAdjustSelectionRect(rect);
    // Checked after the tutorial has had its chance to change the rectangle, so one that it
    // narrows to nothing selects nothing either.
    if (rect.width == 0.0f) return;
    // With `invert`, selected edges get deselected, but not those that are selected below together with their
    // joints.
    const auto edgesBefore = m_Edges;
    for (BridgeJoint* joint : BridgeJoints::CollectJointsInRect(rect)) {
        if (invert && ContainsJoint(joint))
            DeSelectJoint(joint);
        else
            SelectJointAndConnectedEdges(joint);
    }
    for (BridgeEdge* edge : BridgeEdges::CollectEdgesInRect(rect)) {
        if (invert && ContainsPiece(edgesBefore, edge))
            DeSelectEdge(edge);
        else
            SelectEdge(edge);
    }
}

// A joint that the path touches brings all its connected edges along, even those that the path
// doesn't cross.
void BridgeSelectionSet::SelectAllInPath(Vector3 start, Vector3 end) {
    SelectAllJointsInPath(start, end);
    SelectAllEdgesInPath(start, end);
}

void BridgeSelectionSet::SelectAllJointsInPath(Vector3 start, Vector3 end) {
    for (BridgeJoint* joint : BridgeJoints::m_Joints)
        if (joint->IsActive() &&
            Utils::LineSegmentIntersectsSphere(start, end, joint->Position(), GameSettings::NodeRadius()))
            SelectJointAndConnectedEdges(joint);
}

void BridgeSelectionSet::SelectAllEdgesInPath(Vector3 start, Vector3 end) {
    for (BridgeEdge* edge : BridgeEdges::m_Edges)
        if (edge->IsActive() &&
            Utils::LineSegmentsIntersect(start.XY(), end.XY(), edge->m_JointA->Position().XY(),
                                         edge->m_JointB->Position().XY()))
            SelectEdge(edge);
}

std::vector<BridgeEdge*> BridgeSelectionSet::UnselectedEdges() {
    std::vector<BridgeEdge*> others;
    std::ranges::copy_if(BridgeEdges::m_Edges, std::back_inserter(others),
                         [&](const BridgeEdge* edge) { return edge->IsActive() && !ContainsEdge(edge); });
    return others;
}

void BridgeSelectionSet::DeleteSelectionSet() {
    if (!IsEmpty() && !BridgeActions::IsRecording()) BridgeActions::StartRecording();
    // Deleting a joint deletes its edges, too. They have to be recorded, because a run destroys deleted
    // pieces, and undo then needs the records to create them again.
    const std::vector<BridgeEdge*> unselected = UnselectedEdges();
    for (const BridgeJoint* joint : m_Joints) {
        // Edges at a selected anchor are deleted only if they are selected themselves or end at
        // another selected joint that is no anchor.
        if (joint->m_IsAnchor) continue;
        for (BridgeEdge* edge : unselected)
            if (edge->HasJoint(joint)) AddEdge(edge);
    }
    for (BridgeEdge* edge : m_Edges) {
        edge->ForceDisable();
        edge->SetStressColor(0.0f);
        BridgeActions::Delete(*edge);
    }
    // Joints aren't deleted one by one. They lose their edges in the loop above, so this has to
    // come after it.
    BridgeJoints::DeleteOrphanedJoints();
    CancelSelection();
}

void BridgeSelectionSet::CopySelectionSet() {
    FillClipboard();
    ClipboardManager::UpdatePlan();
}

void BridgeSelectionSet::FillClipboard() {
    constexpr Vector2 Offset(0.5f, 0.5f);  // metres, so that the copy doesn't hide its original
    ClipboardManager::ClearClipboard();
    // Positions are stored relative to this center. With the center at (10, 4), a joint at (12, 5)
    // is stored as (2, 1).
    const Vector2 center = CalculateSelectSetCenter();
    const auto copyJoint = [&](BridgeJoint& joint) {
        ClipboardManager::AddJoint(joint.Position().XY() - center, joint);
    };
    // An anchor without edges is left out, while other joints are always copied.
    const auto shouldCopy = [](const BridgeJoint* joint) {
        return !joint->m_IsAnchor || BridgeEdges::EdgeIsConnectedToJoint(joint);
    };
    for (BridgeJoint* joint : m_Joints)
        if (shouldCopy(joint)) copyJoint(*joint);
    for (BridgeEdge* edge : m_Edges) {
        const Vector2 middle = edge->GetTransform().Position().XY();
        ClipboardManager::AddEdge(middle - center, edge->CalculateAngle(), edge->GetLength(), *edge);
        // An end that several edges share is copied for each of them. PastePlan treats these copies as one.
        for (BridgeJoint* end : {edge->m_JointA.Get(), edge->m_JointB.Get()})
            if (!ContainsJoint(end) || !shouldCopy(end)) copyJoint(*end);
    }
    ClipboardManager::SetContainerPosition(center + Offset);
    engine::SkipDrawingThisFrame();  // copying a large bridge has taken long enough
}

void BridgeSelectionSet::CutSelectionSet() {
    // Has to come first, because deleting empties the selection that the clipboard is filled from.
    FillClipboard();
    DeleteSelectionSet();
    // DeleteSelectionSet leaves the recording open, so it is finished here.
    BridgeActions::FlushRecording();
    ClipboardManager::UpdatePlan();  // only now, because what was deleted no longer takes up room or money
}
