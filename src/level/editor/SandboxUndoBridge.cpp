#include "level/editor/SandboxUndoBridge.h"

#include <algorithm>
#include <map>
#include <string_view>
#include <unordered_set>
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
#include "level/editor/CoincidentJoints.h"
#include "level/shapes/CustomShapes.h"
#include "records/bridge/BridgeDiff.h"

struct BridgeHistory {
    std::vector<BridgeUndoStep> undo, redo;
};

namespace {

bool HasHistory() {
    return !BridgeUndo::m_Stack.empty() || !BridgeRedo::m_Stack.empty();
}

// Compares bytes, because == ignores differences between positions that are below 1e-5.
bool IsSame(const BridgeSaveData& a, const BridgeSaveData& b) {
    return a.SerializeBinary() == b.SerializeBinary();
}

template <class Records>
std::unordered_set<std::string_view> GuidsOf(const Records& records) {
    std::unordered_set<std::string_view> guids;
    for (const auto& record : records) guids.insert(record.m_Guid);
    return guids;
}

// Joints that were built after the step may be connected to anchors that the step moves. If all their anchors
// move alike, the joints move with them. This updates their positions in `bridge`. It finds them by moving
// the live anchors, which undo does anyway.
void CarryNewJoints(BridgeSaveData& bridge, const BridgeSaveData& from, const BridgeSaveData& to) {
    for (const BridgeJointProxy& anchor : to.m_Anchors)
        if (const BridgeJoint* own = BridgeJoints::FindByGuid(anchor.m_Guid); own && own->m_IsAnchor)
            own->GetTransform().SetPosition(anchor.m_Pos);
    CarriedJoints::FinalizeMovement();
    const auto old = GuidsOf(from.m_BridgeJoints);
    for (BridgeJointProxy& joint : bridge.m_BridgeJoints) {
        const BridgeJoint* own =
            old.contains(joint.m_Guid) ? nullptr : BridgeJoints::FindByGuid(joint.m_Guid);
        if (own) joint.m_Pos = own->Position();
    }
}

// Whether an edge that stood in the level still belongs to the bridge, but has no place any more.
bool HasDroppedPieces(const BridgeSaveData& bridge, const BridgeSaveData& before, const BridgeSaveData& now) {
    if (now.m_BridgeEdges.size() >= bridge.m_BridgeEdges.size()) return false;
    const auto all = GuidsOf(bridge.m_BridgeEdges), left = GuidsOf(now.m_BridgeEdges);
    const auto isLeftOut = [&](const std::string& guid) {
        return !left.contains(guid) && all.contains(guid);
    };
    return std::ranges::any_of(before.m_BridgeEdges, isLeftOut, &BridgeEdgeProxy::m_Guid);
}

// Restored pieces may overlap pieces that were built later, or be too long now. Destroys the later one of two
// joints or edges in the same place, and edges that are too long.
void DestroyInvalidPieces() {
    for (const auto& [older, newer] : CoincidentJoints::Find()) {
        BridgeJoint* surplus = newer->m_IsAnchor ? older : newer;
        if (!surplus->m_IsAnchor) surplus->Destroy();
    }
    const std::vector<BridgeEdge*> edges = BridgeEdges::m_Edges;
    std::map<std::pair<const BridgeJoint*, const BridgeJoint*>, const BridgeEdge*> oldest;
    const auto endsOf = [](const BridgeEdge* edge) {
        return std::minmax({edge->m_JointA.Get(), edge->m_JointB.Get()});
    };
    for (const BridgeEdge* edge : edges)
        if (edge->IsActive() && edge->m_JointA && edge->m_JointB) oldest.try_emplace(endsOf(edge), edge);
    for (auto edge = edges.rbegin(); edge != edges.rend(); ++edge)
        if (oldest[endsOf(*edge)] != *edge || !(*edge)->IsValidLength()) (*edge)->ForceDisable();
    BridgeEdges::UpdateManual();
}

}  // namespace

void SandboxUndoBridge::Amend(const BridgeSaveData& before, const BridgeSaveData& now) {
    if (now == before) return;
    m_Bridge = std::make_shared<BridgeSaveData>(ApplyBridgeDiff(*m_Bridge, before, now));
    if (!HasHistory()) m_History = nullptr;
}

void SandboxUndoBridge::SyncBridge(const BridgeSaveData& before, const BridgeSaveData& now) {
    Amend(before, now);
    // While pieces are left out of the level, Rebuild keeps the build mode's steps empty. The steps in
    // m_History stay, and return together with the pieces.
    if (HasHistory()) m_History = std::make_shared<BridgeHistory>(BridgeUndo::m_Stack, BridgeRedo::m_Stack);
}

void SandboxUndoBridge::FinishEdit(const BridgeSaveData& now) {
    if (!IsSame(now, *m_Bridge)) {
        m_Bridge = std::make_shared<BridgeSaveData>(now);
        m_HasLaterPieces = false;
    }
    // An edit never adds to the build mode's undo steps, but it may have cleared them.
    if (!HasHistory()) m_History = nullptr;
}

SandboxUndoBridge SandboxUndoBridge::WithChange(const SandboxUndoBridge& from,
                                                const SandboxUndoBridge& to) const {
    if (from.m_Bridge == to.m_Bridge && from.m_History == to.m_History) return *this;
    SandboxUndoBridge changed = to;
    const bool hasBuilt = *m_Bridge != *from.m_Bridge;
    if (hasBuilt) {
        BridgeSaveData bridge = ApplyBridgeDiff(*m_Bridge, *from.m_Bridge, *to.m_Bridge);
        CarryNewJoints(bridge, *from.m_Bridge, *to.m_Bridge);
        changed.m_Bridge = std::make_shared<BridgeSaveData>(std::move(bridge));
        changed.m_HasLaterPieces = true;
    }
    if (hasBuilt || from.m_History == to.m_History) changed.m_History = m_History;
    return changed;
}

bool SandboxUndoBridge::Rebuild(const BridgeSaveData& before) const {
    if (m_HasLaterPieces || !IsSame(BridgeSave::Serialize(), *m_Bridge)) {
        Bridge::Rebuild(*m_Bridge);
        if (m_HasLaterPieces) DestroyInvalidPieces();
        BridgeJoints::DestroyOrphanedJoints();  // joints left over from edges without an anchor
    }
    Bridge::Sanitize();
    CustomShapes::RemoveDrift();
    const BridgeSaveData now = BridgeSave::Serialize();
    const bool isWhole = now == *m_Bridge && m_History;
    BridgeUndo::m_Stack = isWhole ? m_History->undo : std::vector<BridgeUndoStep>();
    BridgeRedo::m_Stack = isWhole ? m_History->redo : std::vector<BridgeUndoStep>();
    return HasDroppedPieces(*m_Bridge, before, now);
}
