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
#include "level/editor/LandedJoints.h"
#include "level/shapes/CustomShapes.h"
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

// Compares bytes, because == ignores differences between positions that are below 1e-5.
bool IsSame(const BridgeSaveData& a, const BridgeSaveData& b) {
    return a.SerializeBinary() == b.SerializeBinary();
}

// Joints that were built after the step may be connected to anchors that the step moves. If all their anchors
// move alike, the joints move with them. This updates their positions in `bridge`. It finds them by moving
// the live anchors, which undo does anyway.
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

bool HasLeftAlone(const SandboxUndoBridge::Edit& edit) {
    return edit.before.bridge == edit.after.bridge && edit.before.history == edit.after.history;
}

// Whether an edge that stood in the level still belongs to the bridge, but has no place any more.
bool HasLeftOut(const BridgeSaveData& bridge, const BridgeSaveData& before, const BridgeSaveData& now) {
    const auto isIn = [](const BridgeSaveData& in, const std::string& guid) {
        return std::ranges::count(in.m_BridgeEdges, guid, &BridgeEdgeProxy::m_Guid) > 0;
    };
    const auto isLeftOut = [&](const std::string& guid) { return !isIn(now, guid) && isIn(bridge, guid); };
    return now.m_BridgeEdges.size() < bridge.m_BridgeEdges.size() &&
           std::ranges::any_of(before.m_BridgeEdges, isLeftOut, &BridgeEdgeProxy::m_Guid);
}

// Restored pieces may overlap pieces that were built later, or be too long now. Destroys the later one of two
// joints or edges in the same place, and edges that are too long.
void LeaveOutMisfits() {
    for (const auto& [older, newer] : LandedJoints::Find()) {
        BridgeJoint* surplus = newer->m_IsAnchor ? older : newer;
        if (!surplus->m_IsAnchor) surplus->Destroy();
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
    const BridgeSaveData before = std::exchange(m_Standing, BridgeSave::Serialize());
    const bool hasChanged = m_Standing != before;
    if (hasChanged)
        m_Whole.bridge = std::make_shared<BridgeSaveData>(ChangeAlike(*m_Whole.bridge, before, m_Standing));
    // While pieces are left out of the level, Rebuild keeps the build mode's steps empty. The steps in
    // m_Whole stay, and return together with the pieces.
    if (hasChanged || HasHistory()) m_Whole.history = CopyHistory();
}

bool SandboxUndoBridge::HasShedPieces() {
    return BridgeEdges::GetNumActiveEdges() < std::ssize(m_Standing.m_BridgeEdges);
}

SandboxUndoBridge::Edit SandboxUndoBridge::FinishEdit() {
    const Version before = m_Whole;
    m_Standing = BridgeSave::Serialize();
    if (!IsSame(m_Standing, *m_Whole.bridge))
        m_Whole = {std::make_shared<BridgeSaveData>(m_Standing), m_Whole.history};
    // An edit never adds to the build mode's undo steps, but it may have cleared them.
    if (!HasHistory()) m_Whole.history = nullptr;
    return {before, m_Whole};
}

void SandboxUndoBridge::Amend(Edit& last, Edit* next) {
    const BridgeSaveData before = std::exchange(m_Standing, BridgeSave::Serialize());
    if (m_Standing == before) return;
    const auto amend = [&](Version& version) {
        version.bridge = std::make_shared<BridgeSaveData>(ChangeAlike(*version.bridge, before, m_Standing));
        if (!HasHistory()) version.history = nullptr;
    };
    amend(m_Whole);
    amend(last.after);
    if (next) amend(next->before);
}

SandboxUndoBridge::Edit SandboxUndoBridge::Undo(const Edit& edit) {
    if (HasLeftAlone(edit)) return edit;
    const Version after = std::exchange(m_Whole, Changed(edit.after, edit.before));
    return {m_Whole, after};
}

SandboxUndoBridge::Edit SandboxUndoBridge::Redo(const Edit& edit) {
    if (HasLeftAlone(edit)) return edit;
    const Version before = std::exchange(m_Whole, Changed(edit.before, edit.after));
    return {before, m_Whole};
}

SandboxUndoBridge::Version SandboxUndoBridge::Changed(const Version& from, const Version& to) {
    if (*m_Whole.bridge != *from.bridge) {  // the player has built since
        BridgeSaveData bridge = ChangeAlike(*m_Whole.bridge, *from.bridge, *to.bridge);
        CarryNewJoints(bridge, *from.bridge, *to.bridge);
        return {std::make_shared<BridgeSaveData>(std::move(bridge)), m_Whole.history, true};
    }
    return {to.bridge, from.history == to.history ? m_Whole.history : to.history, to.isMixed};
}

bool SandboxUndoBridge::Rebuild() {
    if (m_Whole.isMixed || !IsSame(BridgeSave::Serialize(), *m_Whole.bridge)) {
        Bridge::Rebuild(*m_Whole.bridge);
        if (m_Whole.isMixed) LeaveOutMisfits();
        BridgeJoints::DestroyOrphanedJoints();  // joints left over from edges without an anchor
    }
    Bridge::Sanitize();
    CustomShapes::PlaceAsRecorded();
    const BridgeSaveData before = std::exchange(m_Standing, BridgeSave::Serialize());
    const bool isWhole = m_Standing == *m_Whole.bridge && m_Whole.history;
    BridgeUndo::m_Stack = isWhole ? m_Whole.history->undo : std::vector<BridgeStep>();
    BridgeRedo::m_Stack = isWhole ? m_Whole.history->redo : std::vector<BridgeStep>();
    return HasLeftOut(*m_Whole.bridge, before, m_Standing);
}
