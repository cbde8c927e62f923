#include "bridge/joints/CarriedJoints.h"

#include <algorithm>
#include <unordered_map>
#include <unordered_set>
#include <utility>
#include <vector>

#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/tools/history/BridgeUndoRedo.h"
#include "engine/core/Assert.h"
#include "engine/scene/Transform.h"

namespace {

using Joints = std::vector<BridgeJoint*>;

constexpr float Drift = 0.001f;  // metres that an anchor on a custom shape may be off through rounding

// How far the anchor has moved since the last finished edit.
engine::Vector3 OffsetOf(const BridgeJoint& anchor) {
    const engine::Vector3 offset = anchor.Position() - anchor.m_BuildPos;
    return offset.Length() < Drift ? engine::Vector3() : offset;
}

// The offset by which all these anchors have moved, or zero if their offsets differ.
engine::Vector3 CommonOffset(const Joints& anchors) {
    ASSERT(!anchors.empty());
    const engine::Vector3 offset = OffsetOf(*anchors.front());
    const bool isCommon = std::ranges::all_of(
        anchors, [&](const BridgeJoint* anchor) { return Distance(OffsetOf(*anchor), offset) < Drift; });
    return isCommon ? offset : engine::Vector3();
}

void Shift(const Joints& joints, engine::Vector3 offset) {
    for (BridgeJoint* joint : joints)
        if (joint->Position() != joint->m_BuildPos + offset)
            joint->GetTransform().SetPosition(joint->m_BuildPos + offset);
}

Joints ActiveJoints(bool areAnchors) {
    Joints joints = BridgeJoints::m_Joints;
    std::erase_if(joints, [&](const BridgeJoint* joint) {
        return !joint->IsActive() || joint->m_IsAnchor != areAnchors;
    });
    return joints;
}

using EdgesByJoint = std::unordered_map<const BridgeJoint*, std::vector<const BridgeEdge*>>;

EdgesByJoint FindEdges() {
    EdgesByJoint found;
    for (const BridgeEdge* edge : BridgeEdges::m_Edges)
        for (const BridgeJoint* joint : {edge->m_JointA.Get(), edge->m_JointB.Get()})
            if (edge->IsActive()) found[joint].push_back(edge);
    return found;
}

// A connected part of the bridge: joints that are linked by edges, and the anchors that hold them.
struct ConnectedPart {
    ConnectedPart(BridgeJoint* first, EdgesByJoint& edges) : joints{first}, all{first} {
        for (size_t i = 0; i < joints.size(); i++)
            for (const BridgeEdge* edge : edges[joints[i]]) Add(*edge);
    }
    void Add(const BridgeEdge& edge) {
        for (BridgeJoint* joint : {edge.m_JointA.Get(), edge.m_JointB.Get()})
            if (all.insert(joint).second) (joint->m_IsAnchor ? anchors : joints).push_back(joint);
    }
    Joints joints, anchors;
    std::unordered_set<const BridgeJoint*> all;
};

}  // namespace

void CarriedJoints::Follow() {
    const Joints anchors = ActiveJoints(true);
    Joints left = ActiveJoints(false);
    const bool haveSeveralMoved = std::ranges::count_if(anchors, [](const BridgeJoint* anchor) {
                                      return OffsetOf(*anchor) != engine::Vector3();
                                  }) > 1;
    // A single anchor carries nothing along: all joints return to their build positions.
    if (!haveSeveralMoved) Shift(std::exchange(left, {}), {});
    EdgesByJoint edges = left.empty() ? EdgesByJoint() : FindEdges();
    while (!left.empty()) {
        const ConnectedPart part(left.front(), edges);
        std::erase_if(left, [&](const BridgeJoint* joint) { return part.all.contains(joint); });
        Shift(part.joints, CommonOffset(part.anchors.empty() ? anchors : part.anchors));
    }
    BridgeEdges::UpdateTransforms();
}

bool CarriedJoints::FinalizeMovement() {
    Follow();
    bool hasCarried = false;
    for (BridgeJoint* joint : ActiveJoints(false)) {
        hasCarried |= joint->Position() != joint->m_BuildPos;
        joint->m_BuildPos = joint->Position();
    }
    if (!hasCarried) return false;
    BridgeUndoRedo::ClearHistory();
    return true;
}
