/*
 * Works out what a paste would do, without changing the bridge. Joints are planned first: each
 * merges, is new or fails. Then joints whose merging would overstretch an edge are left out, and
 * last the edges are accepted one by one against the rules and the remaining budget. Each step
 * reads the merged joints and failure reasons left by the one before, so the order matters. A hash
 * of the inputs is stored with the plan, to tell later whether they have changed.
 */
#include "bridge/tools/clipboard/PastePlan.h"

#include <algorithm>
#include <array>
#include <bit>
#include <unordered_map>
#include <unordered_set>

#include "bridge/BridgeMaterials.h"
#include "bridge/Budget.h"
#include "bridge/RemainingBudget.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/edges/EdgeRules.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/joints/JointSpatialIndex.h"
#include "bridge/tools/clipboard/ClipboardEdge.h"
#include "bridge/tools/clipboard/ClipboardJoint.h"
#include "bridge/tools/clipboard/ClipboardManager.h"
#include "engine/core/Assert.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "foundation/GameSettings.h"
#include "foundation/Localize.h"

using engine::Vector2;

namespace {

using Joint = PastePlan::Joint;
using Edge = PastePlan::Edge;

// A joint can be in the copy several times, at the same position, as the end of several edges. Only the first
// of these previews is planned; the others get the same result.
class FirstPreviews {
  public:
    FirstPreviews() {
        size_t index = 0;
        // try_emplace keeps the first index, while `index` still counts each preview. Previews of
        // joints P, Q, P give P 0 and Q 1, and the third changes nothing.
        for (const ClipboardJoint* preview : ClipboardManager::GetJoints())
            m_Indices.try_emplace(preview->m_SourceBridgeJoint, index++);
    }
    // Throws if the joint has no preview, so both ends of each copied edge must be in the copy.
    size_t Of(const BridgeJoint* source) const { return m_Indices.at(source); }

  private:
    std::unordered_map<const BridgeJoint*, size_t> m_Indices;
};

// The bridge's edges at the joints with which the copy merges.
class ExistingEdges {
  public:
    explicit ExistingEdges(const std::vector<Joint>& joints) {
        // Enters an empty list even for a joint without active edges, because the lookups below
        // use at(), which throws on an unknown joint.
        for (const Joint& joint : joints)
            if (joint.merged) m_Edges[joint.merged];
        if (m_Edges.empty()) return;
        for (BridgeEdge* edge : BridgeEdges::m_Edges)
            for (const BridgeJoint* end : {edge->m_JointA.Get(), edge->m_JointB.Get()})
                if (const auto found = m_Edges.find(end); found != m_Edges.end() && edge->IsActive())
                    found->second.push_back(edge);
    }
    int CountAt(const BridgeJoint* joint) const {
        return joint ? static_cast<int>(m_Edges.at(joint).size()) : 0;
    }
    // One list is enough: an edge between two merged joints is entered at both ends. A null joint
    // is a new one, which has no edges yet.
    BridgeEdge* Between(const BridgeJoint* a, const BridgeJoint* b) const {
        if (!a || !b) return nullptr;
        for (BridgeEdge* edge : m_Edges.at(a))
            if (edge->MatchesJoints(a, b)) return edge;
        return nullptr;
    }
    // Only for edges returned by Between. Other edges may have an end that isn't in the map, and
    // at() would throw.
    void Remove(BridgeEdge* edge) {
        for (const BridgeJoint* end : {edge->m_JointA.Get(), edge->m_JointB.Get()})
            std::erase(m_Edges.at(end), edge);
    }

  private:
    std::unordered_map<const BridgeJoint*, std::vector<BridgeEdge*>> m_Edges;
};

// Each copied joint merges with the bridge's joint at its position, or becomes a new one, or has no room
// (failureReason).
std::vector<Joint> PlanJoints(const FirstPreviews& previews) {
    std::vector<Vector2> positions;
    for (const ClipboardJoint* preview : ClipboardManager::GetJoints())
        positions.push_back(preview->Position());
    const JointSpatialIndex bridge;
    const SpatialIndex copy(positions);
    // Joints of the bridge that already have a copied joint merging with them. A second one can't
    // have the same joint.
    std::unordered_set<const BridgeJoint*> taken;
    std::vector<Joint> joints;
    // Only joints decided before the current one count, so of two new joints that are too near
    // each other, the first stays.
    const auto isNew = [&](size_t index) {
        return index < joints.size() && !joints[index].merged && !joints[index].failureReason;
    };
    for (const ClipboardJoint* preview : ClipboardManager::GetJoints()) {
        Joint joint{positions[joints.size()]};
        const size_t first = previews.Of(preview->m_SourceBridgeJoint);
        // Searches a full diameter, twice as far as merging reaches. With a node radius of r, a
        // gap of 0.9 r merges, while 1.5 r is neither on the joint nor clear of it and fails.
        BridgeJoint* near = bridge.FindClosestJointWithin(joint.position, GameSettings::NodeDiameter());
        const bool liesOnIt =
            near && Distance(near->Position().XY(), joint.position) < GameSettings::NodeRadius();
        // An index below the size means that an earlier preview of this joint is already planned.
        // This test comes first, or the repeat would find its joint taken and fail.
        if (first < joints.size())
            joint = joints[first];
        else if (liesOnIt && taken.insert(near).second)
            joint.merged = near;
        else if (near || copy.FindWithin(joint.position, GameSettings::NodeDiameter(), isNew))
            joint.failureReason = "UI_TOO_NEAR_JOINT";
        else
            joint.failureReason = FindLocationFailureReason(joint.position);
        joints.push_back(joint);
    }
    return joints;
}

// Ends are indices of first previews, so all edges at a joint share one entry. The order is that
// of GetEdges(), which PasteEdges relies on.
std::vector<Edge> ListEdges(const FirstPreviews& previews) {
    std::vector<Edge> edges;
    for (const ClipboardEdge* preview : ClipboardManager::GetEdges()) {
        const BridgeEdge& source = *preview->m_SourceBridgeEdge;
        edges.push_back(
            {previews.Of(source.m_JointA), previews.Of(source.m_JointB), source.GetMaterialType()});
    }
    return edges;
}

// Clearing `merged` puts the joint back at its own position for later length checks, and keeps
// PasteJoints from using the bridge's joint.
void LeaveOut(Joint& joint, const char* reason) {
    joint.merged = nullptr;
    joint.failureReason = reason;
}

Vector2 FinalPosition(const Joint& joint) {
    return joint.merged ? joint.merged->Position().XY() : joint.position;
}

// If the edge between two joints is too long or too short, leaves out the joint that had to move further to
// merge. `joint` merges, `other` may.
void CheckLength(Joint& joint, Joint& other, BridgeMaterialType material) {
    const float length = Distance(FinalPosition(joint), FinalPosition(other));
    const float reach = BridgeMaterials::GetMaxEdgeLength(material);
    if (BridgeEdges::IsValidEdgeLength(length, GameSettings::NodeDiameter(), reach)) return;
    // If `joint` moved by 0.2 and `other` by 0.3, `other` is left out. On a tie it is `other` as
    // well; if `other` doesn't merge, it is `joint`.
    const bool leavesOutOther = other.merged && Distance(joint.position, FinalPosition(joint)) <=
                                                    Distance(other.position, FinalPosition(other));
    LeaveOut(leavesOutOther ? other : joint, length > reach ? "UI_OUT_OF_REACH" : "UI_TOO_NEAR_JOINT");
}

// Merging a joint moves the ends of its edges, which can make them too long or too short.
void LeaveOutOverstretched(std::vector<Joint>& joints, const std::vector<Edge>& edges) {
    std::vector<std::vector<const Edge*>> edgesAt(joints.size());
    for (const Edge& edge : edges)
        for (const size_t end : {edge.a, edge.b}) edgesAt[end].push_back(&edge);
    // `merged` is read anew for each edge, because CheckLength may just have left out this joint
    // or a neighbour.
    for (size_t i = 0; i < joints.size(); i++)
        for (const Edge* edge : edgesAt[i])
            if (joints[i].merged)
                CheckLength(joints[i], joints[edge->a == i ? edge->b : edge->a], edge->material);
}

// Decides which edges can be pasted. Each takes its price and its piece from what the edges before it have
// left. A joint without any such edge is left out.
void PlanEdges(std::vector<Joint>& joints, std::vector<Edge>& edges) {
    ExistingEdges existing(joints);
    const auto makeEnd = [&](const Joint& joint) {
        EdgeEnd end(FinalPosition(joint));
        // Counts the edges accepted so far plus those already in the bridge, so a limit on edges
        // per joint covers both.
        end.planned = joint.edges + existing.CountAt(joint.merged);
        return end;
    };
    RemainingBudget left;
    // Kept apart from the joints until the end. If a failure were written to the joint at once,
    // the test below would reject its later edges too, though a shorter or cheaper one may still
    // fit.
    std::vector<const char*> failureReasons(joints.size());
    for (Edge& edge : edges) {
        ASSERT(edge.a < joints.size() && edge.b < joints.size());
        Joint &a = joints[edge.a], &b = joints[edge.b];
        edge.failureReason = a.failureReason ? a.failureReason : b.failureReason;
        if (edge.failureReason) continue;
        edge.replaced = existing.Between(a.merged, b.merged);
        edge.failureReason =
            FindEdgeFailureReason(makeEnd(a), makeEnd(b), edge.material, left, edge.replaced);
        if (edge.failureReason) {
            failureReasons[edge.a] = failureReasons[edge.b] = edge.failureReason;
            continue;
        }
        // Only an accepted edge gives back the price of the one it replaces. Removing that one
        // keeps the count right: 3 existing edges with 1 replaced give 2 existing and 1 planned,
        // still 3. It also can't be replaced twice.
        if (edge.replaced) {
            left.Refund(*edge.replaced);
            existing.Remove(edge.replaced);
        }
        left.Spend(edge.material, Distance(FinalPosition(a), FinalPosition(b)));
        a.edges++;
        b.edges++;
    }
    // A joint with at least one accepted edge stays, even if others failed there.
    for (size_t i = 0; i < joints.size(); i++)
        if (failureReasons[i] && joints[i].edges == 0) LeaveOut(joints[i], failureReasons[i]);
}

}  // namespace

PastePlan PastePlan::Make() {
    const FirstPreviews previews;
    PastePlan plan{PlanJoints(previews), ListEdges(previews)};
    LeaveOutOverstretched(plan.joints, plan.edges);
    PlanEdges(plan.joints, plan.edges);
    // Repeated previews were copied from the first one early on, and later steps changed only the
    // first. They now get its final result, but with no edges, so that PasteJoints doesn't create
    // the joint again.
    for (size_t i = 0; i < plan.joints.size(); i++) {
        const size_t first = previews.Of(ClipboardManager::GetJoints()[i]->m_SourceBridgeJoint);
        if (first == i) continue;
        plan.joints[i] = plan.joints[first];
        plan.joints[i].edges = 0;
    }
    plan.inputsHash = HashInputs();
    return plan;
}

uint64_t PastePlan::HashInputs() {
    uint64_t hash = 0;
    // Like FNV-1a, with its 64-bit prime.
    const auto add = [&](auto value) {
        // bit_cast needs a value of exactly 4 bytes, which is why the callers pass float, int or
        // 32-bit integers. A float counts by its bits: 1.0 goes in as 0x3F800000.
        hash = (hash ^ std::bit_cast<uint32_t>(value)) * 1099511628211u;
        hash ^= hash >> 32;  // otherwise the high bits, such as a sign, never reach the low ones
    };
    const engine::Transform& pose = ClipboardManager::m_ClipboardContainer->transform;
    // The angle is packed into a vector with a zero, so that one loop can take all parts of the
    // pose.
    for (const Vector2 part : {pose.Position().XY(), pose.LocalScale().XY(), Vector2(pose.Angle(), 0.0f)}) {
        add(part.x);
        add(part.y);
    }
    add(int32_t{Budget::m_CashBudget});
    // Takes the whole budget as 32-bit words, so a new field is hashed without a change here. It
    // compiles only while the struct is trivially copyable and its size is a multiple of 4.
    for (const uint32_t part :
         std::bit_cast<std::array<uint32_t, sizeof(RemainingBudget) / 4>>(RemainingBudget()))
        add(part);
    for (const BridgeJoint* joint : BridgeJoints::m_Joints) {
        add(joint->IsActive() ? 1 : 0);
        add(joint->Position().x);
        add(joint->Position().y);
    }
    // Inactive edges add a 0 instead of being skipped, so it matters which edge is inactive and
    // not just how many.
    for (const BridgeEdge* edge : BridgeEdges::m_Edges) add(edge->IsActive() ? 1 : 0);
    return hash;
}

// True if each edge would only replace one of the same material. One failed or new edge makes it
// false; an empty list gives true.
bool PastePlan::HasNoEffect() const {
    return std::ranges::all_of(edges, [](const Edge& edge) {
        return !edge.failureReason && edge.replaced && edge.replaced->GetMaterialType() == edge.material;
    });
}

std::string PastePlan::DescribeFailures() const {
    std::vector<std::string> reasons;
    const size_t pasted = std::ranges::count(edges, nullptr, &Edge::failureReason);
    // With 3 of 5 edges pasted, the text starts with these two numbers. If all or none are, only
    // the reasons matter, and without failures the text stays empty.
    if (pasted > 0 && pasted < edges.size())
        reasons.push_back(
            Localize::Get("UI_PARTLY_PASTED", std::to_string(pasted), std::to_string(edges.size())));
    for (const Edge& edge : edges) {
        if (!edge.failureReason) continue;
        const std::string reason = DescribeFailureReason(edge.failureReason, edge.material);
        // Compares the finished texts, not the keys, since one key can read differently for two
        // materials. Reasons stay in the order in which they first occur.
        if (std::ranges::find(reasons, reason) == reasons.end()) reasons.push_back(reason);
    }
    std::string text;
    for (const std::string& reason : reasons) text += (text.empty() ? "" : "\n") + reason;
    return text;
}
