#include "bridge/tools/clipboard/PastePlan.h"

#include <algorithm>
#include <array>
#include <bit>
#include <unordered_map>
#include <unordered_set>

#include "bridge/BridgeMaterials.h"
#include "bridge/Budget.h"
#include "bridge/Supplies.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/edges/EdgeRules.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/joints/JointIndex.h"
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

// A joint can be in the copy several times, at the same place, as the end of several edges. Only the first of
// these previews is planned; the others get the same result.
class FirstPreviews {
  public:
    FirstPreviews() {
        size_t number = 0;
        for (const ClipboardJoint* preview : ClipboardManager::GetJoints())
            m_Numbers.try_emplace(preview->m_SourceBridgeJoint, number++);
    }
    size_t Of(const BridgeJoint* source) const { return m_Numbers.at(source); }

  private:
    std::unordered_map<const BridgeJoint*, size_t> m_Numbers;
};

// The bridge's edges at the joints with which the copy merges.
class EdgesThere {
  public:
    explicit EdgesThere(const std::vector<Joint>& joints) {
        for (const Joint& joint : joints)
            if (joint.merged) m_Edges[joint.merged];
        if (m_Edges.empty()) return;
        for (BridgeEdge* edge : BridgeEdges::m_Edges)
            for (const BridgeJoint* end : {edge->m_JointA.Get(), edge->m_JointB.Get()})
                if (const auto there = m_Edges.find(end); there != m_Edges.end() && edge->IsActive())
                    there->second.push_back(edge);
    }
    int CountAt(const BridgeJoint* joint) const {
        return joint ? static_cast<int>(m_Edges.at(joint).size()) : 0;
    }
    BridgeEdge* Between(const BridgeJoint* a, const BridgeJoint* b) const {
        if (!a || !b) return nullptr;
        for (BridgeEdge* edge : m_Edges.at(a))
            if (edge->MatchesJoints(a, b)) return edge;
        return nullptr;
    }
    void TakeAway(BridgeEdge* edge) {
        for (const BridgeJoint* end : {edge->m_JointA.Get(), edge->m_JointB.Get()})
            std::erase(m_Edges.at(end), edge);
    }

  private:
    std::unordered_map<const BridgeJoint*, std::vector<BridgeEdge*>> m_Edges;
};

// Works out what becomes of each copied joint: it merges with the bridge's joint on the same spot, or becomes
// a new one, or has no room (whyNot). Further previews of the same joint share what the first one gets.
std::vector<Joint> PlaceJoints(const FirstPreviews& previews) {
    std::vector<Vector2> places;
    for (const ClipboardJoint* preview : ClipboardManager::GetJoints()) places.push_back(preview->Position());
    const JointIndex bridge;
    const PlaceIndex copy(places);
    std::unordered_set<const BridgeJoint*> taken;
    std::vector<Joint> joints;
    const auto isNew = [&](size_t number) {
        return number < joints.size() && !joints[number].merged && !joints[number].whyNot;
    };
    for (const ClipboardJoint* preview : ClipboardManager::GetJoints()) {
        Joint joint{places[joints.size()]};
        const size_t first = previews.Of(preview->m_SourceBridgeJoint);
        BridgeJoint* near = bridge.FindClosestJointWithin(joint.place, GameSettings::NodeDiameter());
        const bool liesOnIt =
            near && Distance(near->Position().XY(), joint.place) < GameSettings::NodeRadius();
        if (first < joints.size())
            joint = joints[first];
        else if (liesOnIt && taken.insert(near).second)
            joint.merged = near;
        else if (near || copy.FindWithin(joint.place, GameSettings::NodeDiameter(), isNew))
            joint.whyNot = "UI_TOO_NEAR_JOINT";
        else
            joint.whyNot = WhyNoRoom(joint.place);
        joints.push_back(joint);
    }
    return joints;
}

std::vector<Edge> ListEdges(const FirstPreviews& previews) {
    std::vector<Edge> edges;
    for (const ClipboardEdge* preview : ClipboardManager::GetEdges()) {
        const BridgeEdge& source = *preview->m_SourceBridgeEdge;
        edges.push_back(
            {previews.Of(source.m_JointA), previews.Of(source.m_JointB), source.GetMaterialType()});
    }
    return edges;
}

void LeaveOut(Joint& joint, const char* reason) {
    joint.merged = nullptr;
    joint.whyNot = reason;
}

Vector2 EndAt(const Joint& joint) {
    return joint.merged ? joint.merged->Position().XY() : joint.place;
}

// If the edge between two joints is too long or too short, leaves out the joint that had to move further to
// merge. `joint` merges, `other` may.
void CheckLength(Joint& joint, Joint& other, BridgeMaterialType material) {
    const float length = Distance(EndAt(joint), EndAt(other));
    const float reach = BridgeMaterials::GetMaxEdgeLength(material);
    if (BridgeEdges::IsValidEdgeLength(length, GameSettings::NodeDiameter(), reach)) return;
    const bool otherGivesUp =
        other.merged && Distance(joint.place, EndAt(joint)) <= Distance(other.place, EndAt(other));
    LeaveOut(otherGivesUp ? other : joint, length > reach ? "UI_OUT_OF_REACH" : "UI_TOO_NEAR_JOINT");
}

// Merging a joint moves the ends of its edges, which can make them too long or too short.
void LeaveOutOverstretched(std::vector<Joint>& joints, const std::vector<Edge>& edges) {
    std::vector<std::vector<const Edge*>> edgesAt(joints.size());
    for (const Edge& edge : edges)
        for (const size_t end : {edge.a, edge.b}) edgesAt[end].push_back(&edge);
    for (size_t i = 0; i < joints.size(); i++)
        for (const Edge* edge : edgesAt[i])
            if (joints[i].merged)
                CheckLength(joints[i], joints[edge->a == i ? edge->b : edge->a], edge->material);
}

// Decides which edges can be pasted. Each takes its price and its piece from what the edges before it have
// left. A joint without any such edge is left out.
void GrantEdges(std::vector<Joint>& joints, std::vector<Edge>& edges) {
    EdgesThere there(joints);
    const auto endAt = [&](const Joint& joint) {
        EdgeEnd end(EndAt(joint));
        end.planned = joint.edges + there.CountAt(joint.merged);
        return end;
    };
    Supplies left;
    std::vector<const char*> refusals(joints.size());
    for (Edge& edge : edges) {
        ASSERT(edge.a < joints.size() && edge.b < joints.size());
        Joint &a = joints[edge.a], &b = joints[edge.b];
        edge.whyNot = a.whyNot ? a.whyNot : b.whyNot;
        if (edge.whyNot) continue;
        edge.replaced = there.Between(a.merged, b.merged);
        edge.whyNot = WhyNoEdge(endAt(a), endAt(b), edge.material, left, edge.replaced);
        if (edge.whyNot) {
            refusals[edge.a] = refusals[edge.b] = edge.whyNot;
            continue;
        }
        if (edge.replaced) {
            left.GiveBack(*edge.replaced);
            there.TakeAway(edge.replaced);
        }
        left.Take(edge.material, Distance(EndAt(a), EndAt(b)));
        a.edges++;
        b.edges++;
    }
    for (size_t i = 0; i < joints.size(); i++)
        if (refusals[i] && joints[i].edges == 0) LeaveOut(joints[i], refusals[i]);
}

}  // namespace

PastePlan PastePlan::Make() {
    const FirstPreviews previews;
    PastePlan plan{PlaceJoints(previews), ListEdges(previews)};
    LeaveOutOverstretched(plan.joints, plan.edges);
    GrantEdges(plan.joints, plan.edges);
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
        hash = (hash ^ std::bit_cast<uint32_t>(value)) * 1099511628211u;
        hash ^= hash >> 32;  // otherwise the high bits, such as a sign, never reach the low ones
    };
    const engine::Transform& pose = ClipboardManager::m_ClipboardContainer->transform;
    for (const Vector2 part : {pose.Position().XY(), pose.LocalScale().XY(), Vector2(pose.Angle(), 0.0f)}) {
        add(part.x);
        add(part.y);
    }
    add(int32_t{Budget::m_CashBudget});
    for (const uint32_t part : std::bit_cast<std::array<uint32_t, sizeof(Supplies) / 4>>(Supplies()))
        add(part);
    for (const BridgeJoint* joint : BridgeJoints::m_Joints) {
        add(joint->IsActive() ? 1 : 0);
        add(joint->Position().x);
        add(joint->Position().y);
    }
    for (const BridgeEdge* edge : BridgeEdges::m_Edges) add(edge->IsActive() ? 1 : 0);
    return hash;
}

bool PastePlan::IsThereAlready() const {
    return std::ranges::all_of(edges, [](const Edge& edge) {
        return !edge.whyNot && edge.replaced && edge.replaced->GetMaterialType() == edge.material;
    });
}

std::string PastePlan::SayWhatIsLeftOut() const {
    std::vector<std::string> reasons;
    const size_t pasted = std::ranges::count(edges, nullptr, &Edge::whyNot);
    if (pasted > 0 && pasted < edges.size())
        reasons.push_back(
            Localize::Get("UI_PARTLY_PASTED", std::to_string(pasted), std::to_string(edges.size())));
    for (const Edge& edge : edges) {
        if (!edge.whyNot) continue;
        const std::string reason = SayWhy(edge.whyNot, edge.material);
        if (std::ranges::find(reasons, reason) == reasons.end()) reasons.push_back(reason);
    }
    std::string words;
    for (const std::string& reason : reasons) words += (words.empty() ? "" : "\n") + reason;
    return words;
}
