#include "level/editor/SandboxUndo.h"

#include <algorithm>
#include <utility>

#include "bridge/Bridge.h"
#include "bridge/BridgeSave.h"
#include "level/Sandbox.h"
#include "level/SandboxItem.h"
#include "level/editor/LandedJoints.h"
#include "level/editor/SandboxInput.h"
#include "level/editor/SandboxSelectionSet.h"
#include "level/shapes/CustomShapes.h"
#include "records/level/SandboxLayoutData.h"
#include "saves/SandboxLayout.h"
#include "sim/events/EventTimelines.h"
#include "sim/water/WaterBlocks.h"
#include "view/ScreenMessage.h"
#include "view/audio/InterfaceAudio.h"

namespace {

// Index of m_CurrentState in m_States, or -1 after Clear.
ptrdiff_t UndoPosition() {
    const auto& states = SandboxUndo::m_States;
    const auto found = std::ranges::find(states, SandboxUndo::m_CurrentState);
    return found == states.end() ? -1 : found - states.begin();
}

void ForgetRedo() {
    SandboxUndo::m_States.resize(static_cast<size_t>(UndoPosition() + 1));
}

// Updates everything that depends on the objects of the level, before a snapshot is taken.
void SettleLevel() {
    EventTimelines::UpdateManual();  // removes stages that have become empty
    WaterBlocks::UpdateManual();     // fits the water to the gaps in the terrain
    Bridge::Sanitize();              // removes edges that are too long, because their anchor has moved
    CustomShapes::PlaceAsRecorded();
}

// Everything whose change makes a step.
engine::Bytes WhatEditsChange(SandboxLayoutData level) {
    level.m_Workshop = {};
    return level.SerializeWithoutBridgeBinary();
}

// For example because their anchor has moved away.
void SayIfPiecesCameOff(const BridgeSaveData& before, const BridgeSaveData& now) {
    if (now.m_BridgeEdges.size() < before.m_BridgeEdges.size())
        ScreenMessage::ShowInEditor("UI_PIECES_CAME_OFF");
}

}  // namespace

SandboxUndoState::SandboxUndoState(const SandboxUndoState* last)
    : m_State(SandboxLayout::SerializeToProxies()),
      m_Places(CarriedItems::Find()),
      m_Selection(last ? last->m_Selection : SandboxUndoSelection()),
      m_Bridge(last ? last->m_Bridge : SandboxUndoBridge()) {
    const SandboxItem* selected = SandboxSelectionSet::GetSelectedItem();
    if (selected && SandboxInput::EditingCustomShape()) m_ShapeInTools = selected->m_UndoGuid;
    m_Selection.FinishEdit();
    m_Bridge.FinishEdit(m_State->m_Bridge);
    m_BridgeOfStep = m_Bridge;
    if (last) NotePillars(last->m_State->m_SupportPillars);
}

void SandboxUndoState::NotePillars(const std::vector<SupportPillarProxy>& before) {
    const std::vector<SupportPillarProxy>& now = m_State->m_SupportPillars;
    std::vector<SupportPillarProxy> gone = before;
    for (const SupportPillarProxy& pillar : now)
        if (const auto own = std::ranges::find(gone, pillar); own != gone.end())
            gone.erase(own);
        else
            m_HasPlacedPillars = true;
    if (now.size() < before.size()) m_DeletedPillars = gone;
}

void SandboxUndo::Clear() {
    m_States.clear();
}

void SandboxUndo::SnapShot() {
    SettleLevel();
    ForgetRedo();
    const auto state = std::make_shared<SandboxUndoState>(m_CurrentState.get());
    if (!m_States.empty()) {
        Sandbox::m_UnsavedChanges = true;
        SayIfPiecesCameOff(m_CurrentState->m_State->m_Bridge, state->m_State->m_Bridge);
    }
    m_CurrentState = m_States.emplace_back(state);
}

bool SandboxUndo::SnapShotIfChanged() {
    SettleLevel();
    const bool wasNoted = std::exchange(m_HasEditWithoutSnapShot, false);
    if (m_States.empty()) {
        SnapShot();
        return true;
    }
    if (!LandedJoints::Settle()) {
        TakeBackEdit();
        Sandbox::OnUndoOrRedo();
        ScreenMessage::ShowInEditor("UI_JOINT_IS_THERE");
        InterfaceAudio::PlayErrorBeep();
        return false;
    }
    if (std::exchange(SandboxSelectionSet::m_CancelSelectionAfterFinalizeMovement, false))
        SandboxSelectionSet::CancelSelection();
    if (WhatEditsChange(*SandboxLayout::SerializeToProxies()) != WhatEditsChange(*m_CurrentState->m_State))
        SnapShot();
    else if (wasNoted)
        Sandbox::OnUndoOrRedo();  // the edit has ended where it began, so the level may be as saved again
    return true;
}

void SandboxUndo::NoteEditWithoutSnapShot() {
    Sandbox::m_UnsavedChanges = m_HasEditWithoutSnapShot = true;
}

void SandboxUndo::FinishEdit() {
    if (m_HasEditWithoutSnapShot) SnapShotIfChanged();
    // A support pillar that undo has left or brought back has no place there yet.
    if (m_CurrentState) m_CurrentState->m_Places = CarriedItems::Find();
}

void SandboxUndo::AmendSnapShot() {
    Sandbox::m_UnsavedChanges = true;
    if (!m_CurrentState || m_HasEditWithoutSnapShot) return;  // the next step will include the change
    const auto before = std::exchange(m_CurrentState->m_State, SandboxLayout::SerializeToProxies());
    const BridgeSaveData &bridgeBefore = before->m_Bridge, &bridge = m_CurrentState->m_State->m_Bridge;
    SayIfPiecesCameOff(bridgeBefore, bridge);
    m_CurrentState->m_Bridge.Amend(bridgeBefore, bridge);
    m_CurrentState->m_BridgeOfStep.Amend(bridgeBefore, bridge);
    if (CanRedo())
        m_States[static_cast<size_t>(UndoPosition() + 1)]->m_BridgeOfStep.Amend(bridgeBefore, bridge);
    m_CurrentState->NotePillars(before->m_SupportPillars);
}

void SandboxUndo::NoteBuilding() {
    if (!m_CurrentState) return;
    const auto level = std::make_shared<SandboxLayoutData>(*m_CurrentState->m_State);
    level->m_Bridge = BridgeSave::Serialize();
    m_CurrentState->m_Bridge.NoteBuilding(m_CurrentState->m_State->m_Bridge, level->m_Bridge);
    m_CurrentState->m_State = level;
}

void SandboxUndo::NoteSelection() {
    if (m_CurrentState) m_CurrentState->m_Selection.Note();
}

void SandboxUndo::SnapShotOfClosedTools(const std::string& undoGuidOfShape) {
    const bool wasEditedInTools = m_CurrentState && m_CurrentState->m_ShapeInTools == undoGuidOfShape;
    if (wasEditedInTools)
        AmendSnapShot();
    else
        SnapShotIfChanged();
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
