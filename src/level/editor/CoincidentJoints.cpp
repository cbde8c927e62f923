/*
 * Finds joints that an edit has moved onto each other, and resolves the case where an anchor has
 * landed on a resting joint of the bridge. Positions from before the edit come from the current
 * undo state, so these methods have to run before the edit is recorded there.
 */
#include "level/editor/CoincidentJoints.h"

#include <algorithm>
#include <optional>

#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/joints/JointSpatialIndex.h"
#include "level/SandboxItem.h"
#include "level/editor/SandboxUndo.h"
#include "records/level/SandboxLayoutData.h"

namespace {

using Pair = std::pair<BridgeJoint*, BridgeJoint*>;

// Returns nothing if the edit has created the joint.
std::optional<engine::Vector3> PositionBeforeEdit(const BridgeJoint& joint) {
    const BridgeSaveData& bridge = SandboxUndo::m_CurrentState->m_State->m_Bridge;
    for (const auto* joints : {&bridge.m_BridgeJoints, &bridge.m_Anchors}) {
        const auto found = std::ranges::find(*joints, joint.m_Guid, &BridgeJointProxy::m_Guid);
        if (found != joints->end()) return found->m_Pos;
    }
    return std::nullopt;
}

bool WereCoincident(const Pair& pair) {
    // A pair with a joint that the edit has created is never an old one, so Find keeps it.
    const auto a = PositionBeforeEdit(*pair.first), b = PositionBeforeEdit(*pair.second);
    return a && b && BridgeJoints::AreCoincident(*a, *b);
}

// Returns the anchor if it has landed on a joint of the bridge, and null for any other pair.
const BridgeJoint* FindLandedAnchor(const Pair& pair) {
    const auto& [a, b] = pair;
    if (a->m_IsAnchor == b->m_IsAnchor) return nullptr;
    const BridgeJoint &anchor = a->m_IsAnchor ? *a : *b, &joint = a->m_IsAnchor ? *b : *a;
    // The joint must still be where it was before the edit; otherwise it was the joint that moved.
    const auto before = PositionBeforeEdit(joint);
    return before && BridgeJoints::AreCoincident(*before, joint.Position()) ? &anchor : nullptr;
}

}  // namespace

std::vector<Pair> CoincidentJoints::Find() {
    std::vector<Pair> pairs = JointSpatialIndex().FindCoincidentJoints();
    std::erase_if(pairs, WereCoincident);
    return pairs;
}

bool CoincidentJoints::CanResolve() {
    // Also true if there are no pairs.
    return std::ranges::all_of(Find(), FindLandedAnchor);
}

bool CoincidentJoints::Resolve() {
    const std::vector<Pair> pairs = Find();
    // Checks all pairs before changing any, so a refusal leaves the bridge untouched.
    if (!std::ranges::all_of(pairs, FindLandedAnchor)) return false;
    for (const Pair& pair : pairs)
        if (const BridgeJoint* anchor = FindLandedAnchor(pair))  // null if the joint is an anchor by now
            anchor->m_SandboxItem->MaybeReplaceJointWithAnchor();
    return true;
}
