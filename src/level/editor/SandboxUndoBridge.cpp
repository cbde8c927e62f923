#include "level/editor/SandboxUndoBridge.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "bridge/Bridge.h"
#include "bridge/BridgeSave.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/joints/CarriedJoints.h"
#include "bridge/tools/history/BridgeRedo.h"
#include "bridge/tools/history/BridgeUndo.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "records/bridge/BridgeChange.h"

struct BridgeHistory {
    std::vector<BridgeStep> undo, redo;
};

namespace {

bool HasHistory() {
    return !BridgeUndo::m_Stack.empty() || !BridgeRedo::m_Stack.empty();
}

std::shared_ptr<const BridgeHistory> CopyHistory() {
    return HasHistory() ? std::make_shared<BridgeHistory>(BridgeUndo::m_Stack, BridgeRedo::m_Stack) : nullptr;
}

// Joints that were built after the step may be connected to anchors that the step moves. If all their anchors
// move alike, the joints move with them. This updates their positions in `bridge`.
void CarryNewJoints(BridgeSaveData& bridge, const BridgeSaveData& from, const BridgeSaveData& to) {
    for (const BridgeJointProxy& anchor : to.m_Anchors)
        if (const BridgeJoint* own = BridgeJoints::FindByGuid(anchor.m_Guid); own && own->m_IsAnchor)
            own->GetTransform().SetPosition(anchor.m_Pos);
    CarriedJoints::Settle();
    for (BridgeJointProxy& joint : bridge.m_BridgeJoints) {
        const bool isNew = !std::ranges::count(from.m_BridgeJoints, joint.m_Guid, &BridgeJointProxy::m_Guid);
        const BridgeJoint* own = isNew ? BridgeJoints::FindByGuid(joint.m_Guid) : nullptr;
        if (own) joint.m_Pos = own->Position();
    }
}

// Restored pieces may overlap pieces that were built later, or be too long now. Destroys the later one of two
// joints or edges in the same place, and edges that are too long.
void LeaveOutMisfits() {
    const std::vector<BridgeJoint*> joints = BridgeJoints::m_Joints;
    for (auto joint = joints.rbegin(); joint != joints.rend(); ++joint) {
        const auto isTwin = [&](const BridgeJoint* other) {
            return other != *joint && other->IsActive() && BridgeJoints::AtSameLocation(**joint, *other);
        };
        if (!(*joint)->m_IsAnchor && std::ranges::any_of(joints, isTwin)) (*joint)->Destroy();
    }
    const std::vector<BridgeEdge*> edges = BridgeEdges::m_Edges;
    for (auto edge = edges.rbegin(); edge != edges.rend(); ++edge)
        if (BridgeEdges::GetEdgeFromJoints((*edge)->m_JointA, (*edge)->m_JointB) != *edge ||
            !(*edge)->IsValidLength())
            (*edge)->ForceDisable();
    BridgeEdges::UpdateManual();
}

}  // namespace

void SandboxUndoBridge::NoteBuilding() {
    const BridgeSaveData now = BridgeSave::Serialize();
    const bool hasChanged = now != m_Standing;
    if (hasChanged) m_Whole.bridge = ChangeAlike(m_Whole.bridge, m_Standing, now);
    // While pieces are left out of the level, Rebuild keeps the build mode's steps empty. The steps in
    // m_Whole stay, and return together with the pieces.
    if (hasChanged || HasHistory()) m_Whole.history = CopyHistory();
    m_Standing = now;
}

void SandboxUndoBridge::NoteLoss() {
    m_Standing = BridgeSave::Serialize();
}

bool SandboxUndoBridge::HasShedPieces() {
    return BridgeEdges::GetNumActiveEdges() < std::ssize(m_Standing.m_BridgeEdges);
}

// An edit never adds to the build mode's undo steps, but it may have cleared them.
std::unique_ptr<SandboxUndoBridge::Change> SandboxUndoBridge::FinishEdit() {
    NoteLoss();
    const State now{m_Standing, HasHistory() ? m_Whole.history : nullptr};
    const State before = std::exchange(m_Whole, now);
    if (before.bridge == now.bridge && before.history == now.history) return nullptr;
    return std::make_unique<Change>(before, now);
}

void SandboxUndoBridge::Pass(State& from, State& to) {
    State next = to;
    // If the player has built since, only apply what the step itself has changed.
    if (m_Whole.bridge != from.bridge) {
        next = {ChangeAlike(m_Whole.bridge, from.bridge, to.bridge), m_Whole.history, true};
        CarryNewJoints(next.bridge, from.bridge, to.bridge);
    } else if (from.history == to.history) {
        next.history = m_Whole.history;
    }
    from = std::exchange(m_Whole, next);
    to = next;
}

void SandboxUndoBridge::Rebuild() {
    // Compares bytes, because == ignores differences between positions that are below 1e-5.
    if (BridgeSave::SerializeBinary() != m_Whole.bridge.SerializeBinary()) {
        Bridge::Rebuild(m_Whole.bridge);
        if (m_Whole.isMixed) LeaveOutMisfits();
        BridgeJoints::DestroyOrphanedJoints();  // joints left over from edges without an anchor
    }
    Bridge::Sanitize();
    NoteLoss();
    const bool isWhole = m_Standing == m_Whole.bridge && m_Whole.history;
    BridgeUndo::m_Stack = isWhole ? m_Whole.history->undo : std::vector<BridgeStep>();
    BridgeRedo::m_Stack = isWhole ? m_Whole.history->redo : std::vector<BridgeStep>();
}
