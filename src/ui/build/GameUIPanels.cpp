/*
 * Opens, closes and asks about panels in groups, so that a change of mode, level or language
 * doesn't leave panels behind that no longer fit. StartManual brings the interface into its first
 * state by way of HideLevelPanels and HideMenus. The static functions reach the panels through
 * m_Instance, and those that ask about save, drop-down, level end and pop-up panels answer false
 * while there is none. The HUD and the darkened screen keep extra state in m_DisableHud and
 * m_NumDucksActive, so they should be switched through the functions at the end.
 */
#include "engine/scene/SceneObject.h"
#include "engine/ui/Label.h"
#include "game/GameManager.h"
#include "game/GameStateManager.h"
#include "game/Version.h"
#include "level/editor/SandboxUndo.h"
#include "progress/CampaignTutorial.h"
#include "ui/build/GameUI.h"
#include "ui/build/Panel_Recenter.h"
#include "ui/build/bars/Panel_BottomBar.h"
#include "ui/build/bars/Panel_LiveStress.h"
#include "ui/build/bars/Panel_PointOfView.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "ui/build/bars/Panel_TraceTool.h"
#include "ui/build/dialogs/Panel_LevelInfo.h"
#include "ui/build/dialogs/Panel_LevelInfoLite.h"
#include "ui/build/dialogs/Panel_LoadBridge.h"
#include "ui/build/dialogs/Panel_SaveBridge.h"
#include "ui/build/help/Panel_CampaignTutorial.h"
#include "ui/build/help/Panel_Tip.h"
#include "ui/build/results/Panel_LevelComplete.h"
#include "ui/build/results/Panel_LevelFailed.h"
#include "ui/build/stages/Panel_HydraulicsController.h"
#include "ui/build/tooltips/ToolTip.h"
#include "ui/menus/achievements/Panel_AchievementPopup.h"
#include "ui/menus/achievements/Panel_Achievements.h"
#include "ui/menus/campaign/Panel_Campaign.h"
#include "ui/menus/campaign/Panel_ReplayTutorial.h"
#include "ui/menus/main/Panel_Credits.h"
#include "ui/menus/main/Panel_MainMenuNew.h"
#include "ui/menus/pause/Panel_PauseMenu.h"
#include "ui/online/campaigns/Panel_WorkshopCampaignItem.h"
#include "ui/online/campaigns/Panel_WorkshopMyCampaigns.h"
#include "ui/online/gallery/Panel_Gallery.h"
#include "ui/online/gallery/Panel_GalleryVideo.h"
#include "ui/online/gallery/Panel_ShareReplay.h"
#include "ui/online/rankings/Panel_Leaderboards.h"
#include "ui/online/rankings/Panel_MyRankings.h"
#include "ui/online/rankings/Panel_WeeklyChallenges.h"
#include "ui/online/workshop/Panel_Workshop.h"
#include "ui/online/workshop/Panel_WorkshopConfirmBudget.h"
#include "ui/online/workshop/Panel_WorkshopItem.h"
#include "ui/online/workshop/Panel_WorkshopSubmit.h"
#include "ui/online/workshop/Panel_WorkshopUpdateItem.h"
#include "ui/popups/Panel_PopUpInputField.h"
#include "ui/popups/Panel_PopUpMessage.h"
#include "ui/popups/Panel_PopUpTwoChoices.h"
#include "ui/popups/Panel_PopUpWarning.h"
#include "ui/popups/Panel_Status.h"
#include "ui/sandbox/Panel_SandboxMenu.h"
#include "ui/sandbox/Panel_SandboxResources.h"
#include "ui/sandbox/Panel_SandboxSettings.h"
#include "ui/sandbox/create/Panel_SandboxCreateObjects.h"
#include "ui/sandbox/create/Panel_SandboxCreateVehicles.h"
#include "ui/sandbox/edit/Panel_SandboxEditVehicle.h"
#include "ui/sandbox/edit/Panel_SandboxEditZedAxisVehicle.h"
#include "ui/sandbox/events/CollapsePanel.h"
#include "ui/sandbox/events/Panel_EventEditor.h"
#include "ui/sandbox/files/Panel_LoadSandboxLayout.h"
#include "ui/sandbox/files/Panel_SaveSandboxLayout.h"
#include "ui/sandbox/shapes/Panel_CustomShapeReset.h"
#include "ui/settings/Panel_PopUpBinding.h"
#include "ui/settings/Panel_PopUpBindingConflict.h"
#include "ui/settings/Panel_PopUpVideoSettingsConfirm.h"
#include "ui/settings/Panel_Settings.h"
#include "ui/settings/Panel_SettingsControls.h"
#include "ui/streaming/Panel_KeloTwitchBridge.h"
#include "ui/streaming/Panel_KeloTwitchMain.h"
#include "ui/streaming/Panel_KeloTwitchMain_Settings.h"
#include "ui/streaming/Panel_SettingsTwitch.h"
#include "view/audio/InterfaceAudio.h"

namespace {

// Follows each pointer without a check, so all the panels passed must exist. It switches the
// objects off directly, from left to right, and doesn't call a panel's own Close.
void HideAll(const auto&... panels) {
    (panels->Object().SetActive(false), ...);
}

// Stops at the first panel that is on.
bool AnyIsOn(const auto&... panels) {
    return (panels->IsOn() || ...);
}

// None where the small panel does the job.
Panel_LevelInfo* FullLevelInfo() {
    // The game mode alone doesn't decide: a campaign level has the full panel while building, but
    // the small one once the simulation runs.
    if (GameStateManager::GetState() != GameState::BUILD) return nullptr;
    switch (GameManager::GetGameMode()) {
        case GameMode::CAMPAIGN:
            return GameUI::m_Instance->m_LevelInfo;
        case GameMode::WORKSHOP:
            return GameUI::m_Instance->m_LevelInfoWorkshop;
        default:
            return nullptr;
    }
}

// It shows what the event editor shows, so that one makes room, and so do the editor's drop-downs.
void ShowLevelInfoLite() {
    const GameUI& ui = *GameUI::m_Instance;
    GameUI::CloseSandboxDropdownPanels();
    ui.m_LevelInfoLite->Object().SetActive(true);
    Panel_EventEditor& editor = *ui.m_EventEditor;
    // Only an editor that is on and in the UNCOLLAPSED state is told to collapse. In any other
    // state it is left as it is.
    if (editor.IsOn() && editor.m_CollapsePanel->GetState() == PanelCollapseState::UNCOLLAPSED)
        editor.Collapse();
}

}  // namespace

// m_Instance must be set before this runs, because HideLevelPanels calls static functions that go
// through it. m_IsStarted is set last, so it becomes true only after all the steps above it are
// done.
void GameUI::StartManual() {
    SetPointerNormal();
    CreateGrid();
    m_SandboxMenu->ActivateSandboxSubMenu(nullptr);
    m_SandboxSettings->PopulateThemeDropdown();

    m_TopBar->ShowSwitches();

    HideLevelPanels();
    HideMenus();
    m_Settings->m_ControlsPanel->Init();
    m_Settings->m_TwitchPanel->Init();
    m_Version->SetText(Version::m_DisplayName);
    m_IsStarted = true;
}

// Hides what belongs to a level without calling the panels' own Close, unlike
// ClosePanelsWhenSwitchingModes. A new panel of a level should be added here, or it may still be
// open after StartManual.
void GameUI::HideLevelPanels() const {
    CloseSandboxDropdownPanels();
    CloseSaveLoadPanels();
    ClearMessages();
    HideAll(m_PointOfView, m_LevelInfo, m_LevelInfoWorkshop, m_LevelInfoLite, m_Tip, m_CampaignTutorial,
            m_HydraulicsController, m_ToolTip, m_BuildToolTip, m_CustomShapeReset, m_LevelComplete,
            m_LevelFailed, m_ShareReplay, m_KeloTwitchMain, m_KeloTwitchBridge, m_Recenter);
    HideAll(m_WorkshopSubmit->m_ConfirmBudgetPanel);
    // This and the next three are plain objects without a panel to ask for its Object(), so
    // HideAll can't take them.
    m_TopBar->m_OverbudgetPanel->SetActive(false);
    m_TraceTool->m_RolloutPanel->SetActive(false);
    m_TraceTool->m_FillPanel->SetActive(false);
    m_ScreenDuck->SetActive(false);
}

void GameUI::HideMenus() const {
    HideAll(m_PopUpBinding, m_PopUpBindingConflict, m_PopUpMessage, m_PopUpInputField, m_PopUpTwoChoices,
            m_PopUpVideoSettingsConfirm, m_PopUpWarning, m_AchievementPopup, m_Status);
    // Panels that are reached through another panel are listed too. Hiding the outer one doesn't
    // switch off their own active flag.
    HideAll(m_MainMenuNew, m_Campaign, m_Credits, m_Achievements, m_Leaderboards, m_MyRankings,
            m_ReplayTutorial, m_PauseMenu, m_Settings, m_WeeklyChallenges, m_Gallery,
            m_Gallery->m_GalleryVideo, m_Workshop, m_WorkshopItemPanel, m_WorkshopUpdateItemPanel,
            m_Workshop->m_WorkshopCampaignItemPanel);
    m_Workshop->m_WorkshopMyCampaignsPanel->m_MyCampaignsParent->SetActive(false);
}

// Panels that have a Close of their own are closed with it, so that whatever it does besides
// hiding still happens. The others are just deactivated. Menus and pop-ups are left alone here;
// HideMenus deals with those.
void GameUI::ClosePanelsWhenSwitchingModes() {
    const GameUI& ui = *m_Instance;
    HideAll(ui.m_HydraulicsController);
    ui.m_LevelInfo->Close();
    ui.m_LevelInfoWorkshop->Close();
    HideAll(ui.m_LevelInfoLite, ui.m_PointOfView);
    ui.m_LevelComplete->Close();
    ui.m_LevelFailed->Close();
    HideAll(ui.m_ShareReplay);
    ui.m_CustomShapeReset->Close();
    HideAll(ui.m_KeloTwitchBridge);
    ui.m_Tip->Close();
    CloseSaveLoadPanels();
    CloseSandboxDropdownPanels();
}

// Keep this list equal to the one in SaveLoadPanelIsActive. A panel that is only here would be
// closed with the group but never reported as open.
void GameUI::CloseSaveLoadPanels() {
    const GameUI& ui = *m_Instance;
    HideAll(ui.m_LoadBridge, ui.m_LoadSandboxLayout, ui.m_SaveBridge, ui.m_SaveSandboxLayout);
}

// ShowLevelInfoLite calls this as well, so a panel added here also closes whenever the small level
// info opens. SandboxDropdownPanelIsActive has to name the same panels.
void GameUI::CloseSandboxDropdownPanels() {
    const GameUI& ui = *m_Instance;
    HideAll(ui.m_SandboxSettings, ui.m_SandboxCreateObjects, ui.m_SandboxCreateVehicles,
            ui.m_SandboxResources, ui.m_WorkshopSubmit);
}

bool GameUI::SaveLoadPanelIsActive() {
    const GameUI* ui = m_Instance;
    return ui &&
           AnyIsOn(ui->m_LoadBridge, ui->m_LoadSandboxLayout, ui->m_SaveBridge, ui->m_SaveSandboxLayout);
}

bool GameUI::SandboxDropdownPanelIsActive() {
    const GameUI* ui = m_Instance;
    return ui && AnyIsOn(ui->m_SandboxSettings, ui->m_SandboxCreateObjects, ui->m_SandboxCreateVehicles,
                         ui->m_SandboxResources, ui->m_WorkshopSubmit);
}

bool GameUI::LevelEndPanelIsActive() {
    const GameUI* ui = m_Instance;
    return ui && AnyIsOn(ui->m_LevelComplete, ui->m_LevelFailed);
}

// Counts messages, two choices and warnings. The input field and the pop-ups for key bindings and
// video settings don't count, although HideMenus hides them along with these.
bool GameUI::PopupIsActive() {
    const GameUI* ui = m_Instance;
    return ui && AnyIsOn(ui->m_PopUpMessage, ui->m_PopUpTwoChoices, ui->m_PopUpWarning);
}

// The early returns leave closing, and all handling of the full panel, to the panels' own methods.
// The sound here is played only when the small panel opens.
void GameUI::ToggleLevelInfoPanel() {
    if (Panel_LevelInfo* full = FullLevelInfo()) return full->IsOn() ? full->Close() : full->Open();
    if (m_Instance->m_LevelInfoLite->IsOn()) return m_Instance->m_LevelInfoLite->OnCancel();
    ShowLevelInfoLite();
    InterfaceAudio::Play("ui_menubar_gen_on");
}

// Unlike ToggleLevelInfoPanel, it doesn't close a panel that is already open, and it plays no
// sound itself.
void GameUI::EnableLevelInfoPanel() {
    if (Panel_LevelInfo* full = FullLevelInfo()) return full->Open();
    ShowLevelInfoLite();
}

void GameUI::OnLayoutLoaded() {
    ClearMessages();
    HideAll(m_Instance->m_HydraulicsController, m_Instance->m_CampaignTutorial);
    CampaignTutorial::RestoreSettings();  // on whichever way a tutorial was left
}

void GameUI::OnLanguageChanged() {
    // Panels that are off are skipped. The void() gives both branches of the conditional the same
    // type, and because the lambda is generic, the panels need no common base class.
    const auto refreshOpen = [](const auto&... panels) {
        ((panels->IsOn() ? panels->RefreshTexts() : void()), ...);
    };
    const GameUI& ui = *m_Instance;
    refreshOpen(ui.m_LevelInfo, ui.m_LevelInfoWorkshop, ui.m_LevelInfoLite, ui.m_LevelComplete,
                ui.m_LevelFailed, ui.m_AchievementPopup, ui.m_Tip, ui.m_KeloTwitchMain->m_SettingsPanel);
    // The budget text and the two vehicle drop-downs are refreshed even while their panels are
    // closed, unlike the panels above.
    ui.m_TopBar->ForceBudgetTextToUpdate();
    ui.m_SandboxEditVehicle->ForceVehicleDropdownRefresh();
    ui.m_SandboxEditZedAxisVehicle->ForceVehicleDropdownRefresh();
    SandboxUndo::RefreshEditInfoForSelectedItem();
    if (ui.m_SandboxSettings->IsOn()) ui.m_SandboxSettings->PopulateThemeDropdown();
    SandboxUndo::RefreshSandboxPanels();
    ClearMessages();  // they would have gone in a moment anyway
}

void GameUI::ToggleHud() {
    HudIsActive() ? DisableHud() : EnableHud();
}

// One of the two is enough. If only the live stress is showing, ToggleHud therefore turns the HUD
// off rather than completing it.
bool GameUI::HudIsActive() {
    return AnyIsOn(m_Instance->m_TopBar, m_Instance->m_LiveStress);
}

void GameUI::DisableHud() {
    HideAll(m_Instance->m_TopBar, m_Instance->m_BottomBar, m_Instance->m_LiveStress,
            m_Instance->m_PointOfView);  // which hangs from the top bar
    m_DisableHud = true;
}

void GameUI::EnableHud() {
    // What comes back depends on the state: the live stress only in SIM, the bottom bar only in
    // BUILD, so in SANDBOX just the top bar returns. m_PointOfView stays hidden, although
    // DisableHud hid it too.
    const GameState state = GameStateManager::GetState();
    m_Instance->m_TopBar->Object().SetActive(true);
    m_Instance->m_LiveStress->Object().SetActive(state == GameState::SIM);
    m_Instance->m_BottomBar->Object().SetActive(state == GameState::BUILD);
    m_DisableHud = false;
}

// Counts its calls, so that panels can overlap. With two open the count is 2; closing one leaves 1
// and the screen stays dark, closing the other makes it 0 and the screen clears. Each call needs
// one matching UnDuckScreenForPanel.
void GameUI::DuckScreenForPanel() {
    m_Instance->m_ScreenDuck->SetActive(true);
    m_NumDucksActive++;
}

void GameUI::UnDuckScreenForPanel() {
    // A surplus call finds the count at 0 and changes nothing. Without that first test the count
    // could run past 0, and a later pair of calls would no longer end on it.
    if (m_NumDucksActive > 0 && --m_NumDucksActive == 0) m_Instance->m_ScreenDuck->SetActive(false);
}
