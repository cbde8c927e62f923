#include "ui/build/bars/Panel_TopBar.h"

#include "bridge/tools/trace/BridgeTrace.h"
#include "engine/core/Time.h"
#include "engine/scene/SceneObject.h"
#include "foundation/GameManager.h"
#include "foundation/GameState.h"
#include "foundation/GameStateManager.h"
#include "foundation/Localize.h"
#include "input/PointerEvents.h"
#include "level/Sandbox.h"
#include "progress/Campaign.h"
#include "saves/RecoveryCopy.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/build/bars/Panel_PointOfView.h"
#include "ui/build/help/Panel_Tip.h"
#include "ui/build/help/Tips.h"
#include "ui/menus/pause/Panel_PauseMenu.h"
#include "ui/online/workshop/Panel_Workshop.h"
#include "ui/popups/PopUpMessage.h"
#include "ui/sandbox/files/Panel_SaveSandboxLayout.h"
#include "view/CameraInterpolate.h"
#include "view/PointsOfView.h"
#include "view/audio/InterfaceAudio.h"

// The part of Panel_TopBar that leads to other modes, views, levels, windows and files.

namespace {

// How long the tray of views stays open after the pointer has left it.
constexpr float PointOfViewLingerSeconds = 0.5f;

// From one level to the next, the state may stay BUILD, so no change of state saves the bridge.
void AutoSaveBridge() {
    BridgeTrace::CompleteFillingInstantly();
    if (GameStateManager::GetState() == GameState::BUILD) GameManager::AutoSave();
}

}  // namespace

void Panel_TopBar::OnEdit() {
    if (CameraInterpolate::IsActive()) return;
    BridgeTrace::CompleteFillingInstantly();
    GameStateManager::SwitchToState(GameState::SANDBOX);
    InterfaceAudio::PlayMenuBarToggle(false);
}

void Panel_TopBar::OnBuild() {
    if (CameraInterpolate::IsActive()) return;
    GameStateManager::SwitchToState(GameState::BUILD);
    InterfaceAudio::PlayMenuBarToggle(true);
}

void Panel_TopBar::OnWorkshop() {
    if (CameraInterpolate::IsActive()) return;
    GameUI::m_Instance->m_Workshop->Open();
    InterfaceAudio::PlayMenuBarToggle(false);
}

void Panel_TopBar::OnLevelInfo() {
    GameUI::ToggleLevelInfoPanel();
}

void Panel_TopBar::OnTips() {
    Panel_Tip& tip = *GameUI::m_Instance->m_Tip;
    if (IsShown(tip)) return tip.Close();
    Tips::OpenManually(GameManager::GetGameMode() == GameMode::CAMPAIGN ? Campaign::m_CurrentLevel : nullptr);
}

void Panel_TopBar::OnMenu() {
    if (GameStateManager::GetPendingState() != GameState::SIM)  // no run begins in the next frame
        ToggleWithSound(*GameUI::m_Instance->m_PauseMenu);
}

void Panel_TopBar::OnPointOfView() {
    ToggleWithSound(*GameUI::m_Instance->m_PointOfView);
}

void Panel_TopBar::OnRightView() {
    PointsOfView::OnRightView();
    InterfaceAudio::Play("ui_menu_select");
}

void Panel_TopBar::OnLeftView() {
    PointsOfView::OnLeftView();
    InterfaceAudio::Play("ui_menu_select");
}

void Panel_TopBar::OnCenterView() {
    PointsOfView::OnCenterView();
    InterfaceAudio::Play("ui_menu_select");
}

// Nothing calls this at present, so the panel only opens when its button is pressed.
void Panel_TopBar::UpdatePointOfViewPanel() {
    const Panel_PointOfView& panel = *GameUI::m_Instance->m_PointOfView;
    if (m_PointOfViewButtonPointerEvents->m_IsHovering || panel.m_PointerEvents->m_IsHovering) {
        SetShown(panel, true);
        m_PointOfViewPanelDismissTimer.reset();
    } else if (IsShown(panel)) {
        m_PointOfViewPanelDismissTimer =
            m_PointOfViewPanelDismissTimer.value_or(PointOfViewLingerSeconds) - engine::Time::RealFrameTime();
        if (*m_PointOfViewPanelDismissTimer < 0.0f) SetShown(panel, false);
    }
}

void Panel_TopBar::OnNextLevel() {
    if (Campaign::m_CampaignProgress.HasCompletedLevel(Campaign::GetCurrentLevelId()))
        return TryMoveToNextLevel();
    PopUpMessage::Display(Localize::Get("POPUP_NEXT_LEVEL_CONFIRM"), [this] { TryMoveToNextLevel(); });
}

void Panel_TopBar::OnPrevLevel() {
    TryMoveToPrevLevel();
}

void Panel_TopBar::TryMoveToNextLevel() {
    MaybeConfirmLeaveLevel([this] { MoveToNextLevel(); });
}

void Panel_TopBar::TryMoveToPrevLevel() {
    MaybeConfirmLeaveLevel([this] { MoveToPrevLevel(); });
}

void Panel_TopBar::MoveToNextLevel() {
    AutoSaveBridge();
    Campaign::LoadNextLevel();
    InterfaceAudio::Play("ui_nextLevel");
}

void Panel_TopBar::MoveToPrevLevel() {
    AutoSaveBridge();
    Campaign::LoadPreviousLevel();
    InterfaceAudio::Play("ui_previousLevel");
}

void Panel_TopBar::OnLoad() {
    ShowFileDialog(false);
    InterfaceAudio::Play("ui_menu_select");
}

void Panel_TopBar::OnSaveAs() {
    ShowFileDialog(true);
    InterfaceAudio::Play("ui_menu_select");
}

void Panel_TopBar::OnQuickSave() {
    if (GameManager::GetGameMode() != GameMode::SANDBOX) return;
    const std::string& name = Sandbox::m_CurrentLayoutName;
    // A level without a name, or one opened from a recovery copy, has to be given a name first.
    const bool hasFile = !name.empty() && !RecoveryCopy::IsCopy(name);
    if (!hasFile) return SetShown(*GameUI::m_Instance->m_SaveSandboxLayout, true);
    Sandbox::Save(Sandbox::m_CurrentLayoutFileName, name);
}
