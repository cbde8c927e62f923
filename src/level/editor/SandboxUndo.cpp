#include "level/editor/SandboxUndo.h"

#include <algorithm>

#include "level/Sandbox.h"
#include "records/level/SandboxLayoutData.h"
#include "saves/SandboxLayout.h"
#include "sim/water/WaterBlocks.h"

namespace {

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
    m_JointsMadeAnchors.clear();
}

void SandboxUndo::SnapShot() {
    if (!m_States.empty()) Sandbox::m_UnsavedChanges = true;
    ForgetRedo();
    WaterBlocks::UpdateManual();  // the edit may have opened or closed a gap
    m_CurrentState = m_States.emplace_back(std::make_shared<SandboxUndoState>());
}

bool SandboxUndo::CanUndo() {
    return UndoPosition() > 0;
}

bool SandboxUndo::CanRedo() {
    return UndoPosition() + 1 < std::ssize(m_States);
}

void SandboxUndo::PrevSnapShot() {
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
