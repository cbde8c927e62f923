/*
 * Keeps the undo history of the level editor as a list of states, with m_CurrentState marking the
 * place in it. A finished edit goes to SnapShotIfChanged, which updates dependent objects, checks
 * the joints, compares the level with the current state and calls SnapShot if they differ. Edits
 * that are still going on are marked with MarkEditPending and become a step in FinishEdit. Undo
 * and redo load the neighbouring state. AmendSnapShot and the Sync functions change the current
 * state without adding a step.
 */
#include "level/editor/SandboxUndo.h"

#include <algorithm>
#include <utility>

#include "bridge/Bridge.h"
#include "bridge/BridgeSave.h"
#include "level/Sandbox.h"
#include "level/SandboxItem.h"
#include "level/editor/CoincidentJoints.h"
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
ptrdiff_t UndoIndex() {
    const auto& states = SandboxUndo::m_States;
    // Finds the state by its pointer, so two states with equal content aren't confused.
    const auto found = std::ranges::find(states, SandboxUndo::m_CurrentState);
    return found == states.end() ? -1 : found - states.begin();
}

void ClearRedoSteps() {
    // With five states and index 2, three remain. With index -1 the list becomes empty.
    SandboxUndo::m_States.resize(static_cast<size_t>(UndoIndex() + 1));
}

// Updates everything that depends on the objects of the level, before a snapshot is taken.
void UpdateDependentObjects() {
    EventTimelines::UpdateManual();  // removes stages that have become empty
    WaterBlocks::UpdateManual();     // fits the water to the gaps in the terrain
    Bridge::Sanitize();              // removes edges that are too long, because their anchor has moved
    CustomShapes::RemoveDrift();
}

// Everything whose change makes a step.
engine::Bytes SerializeForComparison(SandboxLayoutData level) {
    // `level` is a copy, so the stored state keeps its m_Workshop. A change to that part alone
    // makes no step.
    level.m_Workshop = {};
    return level.SerializeWithoutBridgeBinary();
}

// For example because their anchor has moved away.
void WarnIfPiecesCameOff(const BridgeSaveData& before, const BridgeSaveData& now) {
    // Compares the number of edges, so replacing one piece by another gives no hint.
    if (now.m_BridgeEdges.size() < before.m_BridgeEdges.size())
        ScreenMessage::ShowEditorHint("UI_PIECES_CAME_OFF");
}

}  // namespace

SandboxUndoState::SandboxUndoState(const SandboxUndoState* last)
    : m_State(SandboxLayout::SerializeToProxies()),
      m_ItemStates(CarriedItems::CaptureItemStates()),
      m_Selection(last ? last->m_Selection : SandboxUndoSelection()),
      m_Bridge(last ? last->m_Bridge : SandboxUndoBridge()) {
    const SandboxItem* selected = SandboxSelectionSet::GetSelectedItem();
    // Remembered so that SnapShotAfterShapeTools can tell whether this state was taken while the
    // same shape was being edited.
    if (selected && SandboxInput::EditingCustomShape()) m_ShapeInTools = selected->m_UndoGuid;
    m_Selection.FinishEdit();
    m_Bridge.FinishEdit(m_State->m_Bridge);
    // Copied after FinishEdit, so both start out equal. AmendSnapShot may later change the
    // m_BridgeAfter of a state alone.
    m_BridgeAfter = m_Bridge;
    if (last) RecordPillarChanges(last->m_State->m_SupportPillars);
}

// Pairs off equal pillars, one for one, so duplicates count separately. Pillars of `now` without a
// partner have been placed; what remains in `gone` has disappeared. From A, B, C to A, C leaves B
// in `gone`.
void SandboxUndoState::RecordPillarChanges(const std::vector<SupportPillarProxy>& before) {
    const std::vector<SupportPillarProxy>& now = m_State->m_SupportPillars;
    std::vector<SupportPillarProxy> gone = before;
    for (const SupportPillarProxy& pillar : now)
        if (const auto own = std::ranges::find(gone, pillar); own != gone.end())
            gone.erase(own);
        else
            m_HasPlacedPillars = true;
    // A moved pillar also leaves its old version in `gone`, but the number stays the same, so it
    // isn't taken for a deletion.
    if (now.size() < before.size()) m_DeletedPillars = gone;
}

void SandboxUndo::Clear() {
    // m_CurrentState isn't reset, but it is no longer in the list. The next SnapShotIfChanged
    // therefore takes a snapshot without comparing.
    m_States.clear();
}

void SandboxUndo::SnapShot() {
    UpdateDependentObjects();
    // Not earlier: boats that aren't selected would return to where they floated before the edit.
    if (std::exchange(SandboxSelectionSet::m_CancelSelectionAfterFinalizeMovement, false))
        SandboxSelectionSet::CancelSelection();
    // Must come before the new state is appended and made current. Otherwise the undone states
    // would stay between it and its predecessor.
    ClearRedoSteps();
    const auto state = std::make_shared<SandboxUndoState>(m_CurrentState.get());
    // The first state is the starting point of the history, not a change, so it neither marks the
    // level as unsaved nor warns.
    if (!m_States.empty()) {
        Sandbox::m_UnsavedChanges = true;
        WarnIfPiecesCameOff(m_CurrentState->m_State->m_Bridge, state->m_State->m_Bridge);
    }
    m_CurrentState = m_States.emplace_back(state);
}

bool SandboxUndo::SnapShotIfChanged() {
    // Must precede the comparison, so that the consequences of an edit belong to the same step as
    // the edit.
    UpdateDependentObjects();
    // Cleared before any of the returns, so the edit is no longer pending whichever way it ends.
    const bool wasPending = std::exchange(m_HasPendingEdit, false);
    if (m_States.empty()) {
        SnapShot();
        return true;
    }
    // If the joints can't be resolved, the edit is taken back, and false tells the caller so.
    if (!CoincidentJoints::Resolve()) {
        CancelEdit();
        Sandbox::RefreshUnsavedChanges();
        ScreenMessage::ShowEditorHint("UI_JOINT_IS_THERE");
        InterfaceAudio::PlayErrorBeep();
        return false;
    }
    // MarkEditPending has already set m_UnsavedChanges. If no difference is left, the flag has to
    // be worked out again.
    if (SerializeForComparison(*SandboxLayout::SerializeToProxies()) !=
        SerializeForComparison(*m_CurrentState->m_State))
        SnapShot();
    else if (wasPending)
        Sandbox::RefreshUnsavedChanges();  // the edit may have ended where it began
    return true;
}

void SandboxUndo::MarkEditPending() {
    Sandbox::m_UnsavedChanges = m_HasPendingEdit = true;
}

void SandboxUndo::FinishEdit() {
    // Captures the places anew even without a pending edit. StartMoving relies on this call before
    // a drag.
    if (m_HasPendingEdit) SnapShotIfChanged();
    // A support pillar that undo has left or brought back has no place there yet.
    if (m_CurrentState) m_CurrentState->m_ItemStates = CarriedItems::CaptureItemStates();
}

void SandboxUndo::AmendSnapShot() {
    Sandbox::m_UnsavedChanges = true;
    if (!m_CurrentState || m_HasPendingEdit) return;  // the next step will include the change
    // `before` keeps the old level alive, since the calls below compare it with the new one.
    const auto before = std::exchange(m_CurrentState->m_State, SandboxLayout::SerializeToProxies());
    const BridgeSaveData &bridgeBefore = before->m_Bridge, &bridge = m_CurrentState->m_State->m_Bridge;
    WarnIfPiecesCameOff(bridgeBefore, bridge);
    m_CurrentState->m_Bridge.Amend(bridgeBefore, bridge);
    m_CurrentState->m_BridgeAfter.Amend(bridgeBefore, bridge);
    // The next redo step also receives the change to the bridge. Unlike SnapShot, amending keeps
    // the redo steps.
    if (CanRedo()) m_States[static_cast<size_t>(UndoIndex() + 1)]->m_BridgeAfter.Amend(bridgeBefore, bridge);
    m_CurrentState->RecordPillarChanges(before->m_SupportPillars);
}

void SandboxUndo::SyncBridge() {
    if (!m_CurrentState) return;
    // Works on a copy, because m_Bridge.SyncBridge needs the old bridge beside the new one. The
    // copy replaces m_State afterwards.
    const auto level = std::make_shared<SandboxLayoutData>(*m_CurrentState->m_State);
    level->m_Bridge = BridgeSave::Serialize();
    m_CurrentState->m_Bridge.SyncBridge(m_CurrentState->m_State->m_Bridge, level->m_Bridge);
    m_CurrentState->m_State = level;
}

void SandboxUndo::SyncSelection() {
    if (m_CurrentState) m_CurrentState->m_Selection.Sync();
}

void SandboxUndo::SnapShotAfterShapeTools(const std::string& undoGuidOfShape) {
    // If the current state stems from the same session in the shape tools, it is amended, which
    // avoids a second step.
    const bool wasEditedInTools = m_CurrentState && m_CurrentState->m_ShapeInTools == undoGuidOfShape;
    if (wasEditedInTools)
        AmendSnapShot();
    else
        SnapShotIfChanged();
}

bool SandboxUndo::CanUndo() {
    // A pending edit can be undone even at index 0, because PrevSnapShot first turns it into a
    // state of its own.
    return UndoIndex() > 0 || m_HasPendingEdit;
}

bool SandboxUndo::CanRedo() {
    // A pending edit blocks redo: once it becomes a step, ClearRedoSteps drops the states that
    // follow.
    return UndoIndex() + 1 < std::ssize(m_States) && !m_HasPendingEdit;
}

void SandboxUndo::PrevSnapShot() {
    FinishEdit();
    // Asks only after FinishEdit, which may have added a state or none. With a pending change at
    // index 0, the new state gets index 1 and state 0 is loaded.
    if (CanUndo()) LoadState(m_States[static_cast<size_t>(UndoIndex() - 1)]);
}

void SandboxUndo::NextSnapShot() {
    if (CanRedo()) LoadState(m_States[static_cast<size_t>(UndoIndex() + 1)]);
}

void SandboxUndo::SetBridgeForCurrentState(const BridgeSaveData& bridgeSaveData, const std::string&) {
    if (!m_CurrentState) return;
    // Overwrites the bridge within the current state, without a new step. Later states were built
    // on the old bridge and are dropped.
    m_CurrentState->m_State->m_Bridge = bridgeSaveData;
    ClearRedoSteps();
}
