/*
 * Finds joints that share a place now and compares this with their places before the edit, looked
 * up by guid in the undo data. Each pair is judged in both directions, and the edit passes only if
 * every landing is an anchor on a joint of the bridge. CanStay only asks; Settle also makes the
 * replacements.
 */
#include "level/editor/LandedJoints.h"

#include <algorithm>
#include <optional>
#include <vector>

#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/joints/JointIndex.h"
#include "level/SandboxItem.h"
#include "level/editor/SandboxUndoBridge.h"

namespace {

struct Landing {
    const BridgeJoint *joint, *other;
    bool GivesWay() const { return joint->m_IsAnchor && !other->m_IsAnchor; }
};

// Returns nothing if the edit has created the joint.
std::optional<engine::Vector3> PlaceBeforeEdit(const BridgeJoint& joint) {
    const BridgeSaveData& bridge = SandboxUndoBridge::BeforeEdit();
    for (const auto* joints : {&bridge.m_BridgeJoints, &bridge.m_Anchors}) {
        const auto found = std::ranges::find(*joints, joint.m_Guid, &BridgeJointProxy::m_Guid);
        if (found != joints->end()) return found->m_Pos;
    }
    return std::nullopt;
}

bool HasLanded(const BridgeJoint& joint, const BridgeJoint& other) {
    const auto before = PlaceBeforeEdit(joint), otherBefore = PlaceBeforeEdit(other);
    if (!before) return true;
    const bool hasMoved = !BridgeJoints::IsSamePlace(*before, joint.Position());
    // Joints that were moved together haven't landed on each other: if both were at (2, 0) and are
    // now at (5, 0), this is false.
    return hasMoved && !(otherBefore && BridgeJoints::IsSamePlace(*before, *otherBefore));
}

std::vector<Landing> FindLandings() {
    std::vector<Landing> landings;
    for (const auto& [a, b] : JointIndex().FindTwins()) {
        if (HasLanded(*a, *b)) landings.push_back({a, b});
        if (HasLanded(*b, *a)) landings.push_back({b, a});
    }
    return landings;
}

}  // namespace

bool LandedJoints::CanStay() {
    return std::ranges::all_of(FindLandings(), &Landing::GivesWay);
}

bool LandedJoints::Settle() {
    const std::vector<Landing> landings = FindLandings();
    // Checked for all landings before the loop, so that a refusal leaves every joint as it was.
    if (!std::ranges::all_of(landings, &Landing::GivesWay)) return false;
    for (const Landing& landing : landings) landing.joint->m_SandboxItem->MaybeReplaceJointWithAnchor();
    return true;
}
