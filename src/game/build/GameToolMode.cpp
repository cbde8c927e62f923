/*
 * Switches between the tools BUILD, SELECT, MOVE and ERASE and ends what the old one was doing.
 * The Activate functions go through SetMode, which closes open work and ends in ShowMode, where
 * m_Mode is assigned. A change from one special tool to another passes through BUILD: from MOVE to
 * ERASE, LeaveMode calls MoveModeActivate(false), which sets BUILD, and only then does the outer
 * call set ERASE.
 */
#include "bridge/tools/GameToolMode.h"

#include "bridge/Bridge.h"
#include "bridge/tools/clipboard/ClipboardManager.h"
#include "bridge/tools/history/BridgeActions.h"
#include "bridge/tools/movement/BridgeJointMovement.h"
#include "bridge/tools/placement/BridgeJointPlacement.h"
#include "bridge/tools/selection/BridgeSelectionSet.h"
#include "bridge/tools/selection/GroupSelect.h"
#include "bridge/tools/trace/BridgeTrace.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "game/build/GameStateBuild.h"
#include "input/GameInput.h"
#include "ui/GameUI.h"
#include "ui/build/bars/Panel_BottomBar.h"
#include "view/audio/InterfaceAudio.h"

namespace {

void CancelSelections() {
    GroupSelect::Cancel();
    BridgeSelectionSet::CancelSelection();
}

}  // namespace

void GameToolMode::SetMode(GameToolModeType mode) {
    // The mode can change in the middle of a drag, for example by the key of a material. The drag then ends
    // as a step of undo.
    if (m_Mode == GameToolModeType::ERASE && mode != m_Mode) BridgeActions::FlushRecording();
    // This must come before ShowMode, because afterwards m_Mode no longer tells which tool was
    // moving joints.
    if (m_Mode == GameToolModeType::MOVE && mode != m_Mode) BridgeJointMovement::FinalizeMovement();
    if (mode == GameToolModeType::BUILD)
        CancelSelections();
    else
        EnterNonBuildMode(mode, true);
    ShowMode(mode);
}

void GameToolMode::SetModeWithoutSelectionCancel(GameToolModeType mode) {
    if (mode != GameToolModeType::BUILD) EnterNonBuildMode(mode, false);
    ShowMode(mode);
}

// The comparison needs the old mode, so it comes before the assignment. Without GameUI the mode is
// still stored, and only the icons are left alone.
void GameToolMode::ShowMode(GameToolModeType mode) {
    if (mode != m_Mode) GameStateBuild::m_ignoreNextSelection = false;  // the flag was set for the old tool
    m_Mode = mode;
    if (GameUI::m_Instance) GameUI::m_Instance->m_BottomBar->UpdateGameToolModeIcons(mode);
}

// LeaveMode comes first because it may call SetMode itself, and what follows then starts from
// BUILD. Setting the same mode again skips it but still cancels the selected joint, tracing and
// clipboard.
void GameToolMode::EnterNonBuildMode(GameToolModeType mode, bool cancelSelection) {
    if (mode != m_Mode) LeaveMode();
    BridgeJointPlacement::CancelSelection();
    BridgeTrace::TurnOffTracing();
    if (cancelSelection) CancelSelections();
    if (ClipboardManager::ReadyToPaste()) ClipboardManager::ClearClipboard();
}

void GameToolMode::LeaveMode() {
    // The mode is BUILD for a moment, so that the old tool finishes what it was doing.
    switch (m_Mode) {
        case GameToolModeType::BUILD:
            return;
        case GameToolModeType::SELECT:
            return SelectModeActivate(false);
        case GameToolModeType::MOVE:
            return MoveModeActivate(false);
        case GameToolModeType::ERASE:
            return EraseModeActivate(false);
    }
    engine::LogWarning("Unexpeced game tool mode " + engine::NameOf(m_Mode));
}

void GameToolMode::SelectModeActivate(bool on) {
    // Turning off a tool that isn't active must not disturb the current one: in MOVE, on is false
    // and so is the comparison, so nothing happens.
    if (on == (m_Mode == GameToolModeType::SELECT)) return;
    if (!on && GroupSelect::IsActive()) ApplyGroupSelect(GameInput::MultiSelectIsDown());
    SetMode(on ? GameToolModeType::SELECT : GameToolModeType::BUILD);
}

// The rectangle belongs to GroupSelect, so this has to run before GroupSelect::Cancel.
void GameToolMode::ApplyGroupSelect(bool invert) {
    BridgeSelectionSet::SelectAllInRect(GroupSelect::GetRect(), invert);
    if (!BridgeSelectionSet::IsEmpty()) InterfaceAudio::Play("ui_build_select");
}

void GameToolMode::MoveModeActivate(bool on) {
    if (on == (m_Mode == GameToolModeType::MOVE)) return;
    SetMode(on ? GameToolModeType::MOVE : GameToolModeType::BUILD);
}

void GameToolMode::EraseModeActivate(bool on) {
    if (on == (m_Mode == GameToolModeType::ERASE)) return;
    if (on) {
        BridgeSelectionSet::CancelSelection();
        // The eraser works along a line from the previous position. Starting at the pointer keeps
        // that line from reaching back to where the eraser was last used.
        Bridge::InitPreviousErasePos(GameInput::GetMousePosition());
    }
    SetMode(on ? GameToolModeType::ERASE : GameToolModeType::BUILD);
}
