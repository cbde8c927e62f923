#include "level/editor/SandboxUndo.h"

#include <algorithm>
#include <utility>

#include "bridge/Bridge.h"
#include "bridge/BridgeSave.h"
#include "bridge/tools/history/BridgeRedo.h"
#include "bridge/tools/history/BridgeUndo.h"
#include "level/Sandbox.h"
#include "records/level/SandboxLayoutData.h"
#include "saves/SandboxLayout.h"
#include "sim/water/WaterBlocks.h"

struct BridgeHistory {
    std::vector<BridgeStep> undo, redo;
};

namespace {

bool HasBridgeHistory() {
    return !BridgeUndo::m_Stack.empty() || !BridgeRedo::m_Stack.empty();
}

// -1 after Clear.
ptrdiff_t UndoPosition() {
    const auto& states = SandboxUndo::m_States;
    const auto found = std::ranges::find(states, SandboxUndo::m_CurrentState);
    return found == states.end() ? -1 : found - states.begin();
}

void ForgetRedo() {
    SandboxUndo::m_States.resize(static_cast<size_t>(UndoPosition() + 1));
}

}  // namespace

SandboxUndoState::SandboxUndoState() : m_State(SandboxLayout::SerializeToProxies()) {}

void SandboxUndo::Clear() {
    m_States.clear();
}

void SandboxUndo::NoteBridge() {
    m_Bridge = BridgeSave::Serialize();
    m_BridgeHistory = HasBridgeHistory()
                          ? std::make_shared<BridgeHistory>(BridgeUndo::m_Stack, BridgeRedo::m_Stack)
                          : nullptr;
}

void SandboxUndo::NoteBridgeChange(SandboxUndoState& step, bool isUndo) {
    const BridgeSide from{std::move(m_Bridge), m_BridgeHistory};
    m_Bridge = BridgeSave::Serialize();
    // An edit of the level can empty the history of the bridge. It is good again with the same bridge.
    const BridgeSide *own = step.m_After.get(), *to = step.m_Before.get();
    if (!isUndo) std::swap(own, to);
    if (own && own->bridge == from.bridge && to->bridge == m_Bridge) {
        if (step.m_Before->history != step.m_After->history) m_BridgeHistory = to->history;
        BridgeUndo::m_Stack = m_BridgeHistory ? m_BridgeHistory->undo : std::vector<BridgeStep>();
        BridgeRedo::m_Stack = m_BridgeHistory ? m_BridgeHistory->redo : std::vector<BridgeStep>();
    } else if (!HasBridgeHistory()) {
        m_BridgeHistory = nullptr;
    }
    if (from.bridge == m_Bridge && from.history == m_BridgeHistory) {
        step.m_Before = step.m_After = nullptr;
        return;
    }
    step.m_Before = std::make_shared<BridgeSide>(from);
    step.m_After = std::make_shared<BridgeSide>(m_Bridge, m_BridgeHistory);
    if (isUndo) step.m_Before.swap(step.m_After);
}

void SandboxUndo::SnapShot() {
    if (!m_States.empty()) Sandbox::m_UnsavedChanges = true;
    ForgetRedo();
    WaterBlocks::UpdateManual();  // the edit may have opened or closed a gap
    Bridge::Sanitize();           // or moved an anchor, by whatever carries it
    m_CurrentState = m_States.emplace_back(std::make_shared<SandboxUndoState>());
    NoteBridgeChange(*m_CurrentState, false);
    m_HasEditWithoutSnapShot = false;
}

void SandboxUndo::SnapShotAfterDrag() {
    const auto now = SandboxLayout::SerializeToProxies();
    const bool hasChanged = !m_CurrentState || now->SerializeWithoutBridgeBinary() !=
                                                   m_CurrentState->m_State->SerializeWithoutBridgeBinary();
    if (hasChanged) SnapShot();
}

void SandboxUndo::NoteEditWithoutSnapShot() {
    Sandbox::m_UnsavedChanges = m_HasEditWithoutSnapShot = true;
}

void SandboxUndo::FinishEdit() {
    if (m_HasEditWithoutSnapShot) SnapShot();
}

bool SandboxUndo::CanUndo() {
    return UndoPosition() > 0 || m_HasEditWithoutSnapShot;
}

bool SandboxUndo::CanRedo() {
    return UndoPosition() + 1 < std::ssize(m_States) && !m_HasEditWithoutSnapShot;
}

void SandboxUndo::PrevSnapShot() {
    FinishEdit();
    if (CanUndo()) LoadState(m_States[static_cast<size_t>(UndoPosition() - 1)]);
}

void SandboxUndo::NextSnapShot() {
    if (CanRedo()) LoadState(m_States[static_cast<size_t>(UndoPosition() + 1)]);
}

void SandboxUndo::SetBridgeForCurrentState(const BridgeSaveData& bridgeSaveData, const std::string&) {
    if (!m_CurrentState) return;
    m_CurrentState->m_State->m_Bridge = bridgeSaveData;
    ForgetRedo();
}
