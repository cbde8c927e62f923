#include "engine/render/Renderer.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Label.h"
#include "foundation/GameManager.h"
#include "foundation/GameStateManager.h"
#include "game/Version.h"
#include "level/editor/SandboxUndo.h"
#include "online/campaigns/ClassicCampaigns.h"
#include "ui/GameUI.h"
#include "ui/TextRefreshListener.h"
#include "ui/Window.h"
#include "ui/build/bars/Panel_BottomBar.h"
#include "ui/build/bars/Panel_LiveStress.h"
#include "ui/build/bars/Panel_PointOfView.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "ui/build/dialogs/Panel_LevelInfo.h"
#include "ui/build/dialogs/Panel_LevelInfoLite.h"
#include "ui/build/help/Panel_CampaignTutorial.h"
#include "ui/build/stages/Panel_HydraulicsController.h"
#include "ui/build/tooltips/ToolTip.h"
#include "ui/menus/ActivePanels.h"
#include "ui/sandbox/Panel_SandboxMenu.h"
#include "ui/sandbox/Panel_SandboxSettings.h"
#include "ui/sandbox/edit/Panel_SandboxEditVehicle.h"
#include "ui/sandbox/edit/Panel_SandboxEditZedAxisVehicle.h"
#include "ui/sandbox/events/CollapsePanel.h"
#include "ui/sandbox/events/Panel_EventEditor.h"
#include "ui/settings/Panel_Settings.h"
#include "ui/settings/Panel_SettingsControls.h"
#include "ui/streaming/Panel_SettingsTwitch.h"
#include "view/audio/InterfaceAudio.h"

// The part of GameUI that opens and closes panels, and hides the whole interface.

namespace {

void HideAll(const auto&... panels) {
    (panels->Object().SetActive(false), ...);
}

// The windows that are direct children of GameUI. A window inside a panel opens and closes with that panel.
std::vector<Window*> Windows() {
    std::vector<Window*> windows;
    for (const engine::SceneObject* panel : GameUI::m_Instance->Object().Children())
        if (Window* window = panel->Get<Window>()) windows.push_back(window);
    return windows;
}

// The full level info panel of the current mode, or null where m_LevelInfoLite is used instead.
Panel_LevelInfo* FullLevelInfo() {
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

// Opens the small level info panel. Collapses the event editor, which shows the same timelines, and closes
// the editor's drop-downs, which open in the same place.
void ShowLevelInfoLite() {
    const GameUI& ui = *GameUI::m_Instance;
    GameUI::CloseSandboxDropdownPanels();
    ui.m_LevelInfoLite->Object().SetActive(true);
    Panel_EventEditor& editor = *ui.m_EventEditor;
    if (editor.IsActiveAndEnabled() && editor.m_CollapsePanel->GetState() == PanelCollapseState::UNCOLLAPSED)
        editor.Collapse();
}

}  // namespace

void GameUI::StartManual() {
    SetPointerNormal();
    CreateGrid();
    m_SandboxMenu->ActivateSandboxSubMenu(nullptr);
    m_SandboxSettings->PopulateThemeDropdown();

    m_TopBar->ShowSwitches();
    for (const Window* window : Windows()) window->Object().SetActive(false);
    m_Settings->m_ControlsPanel->Init();
    m_Settings->m_TwitchPanel->Init();
    m_Version->SetText(Version::m_DisplayName);
    m_IsStarted = true;
}

void GameUI::ClosePanelsWhenSwitchingModes() {
    HideAll(m_Instance->m_PointOfView);
    // The code that would hide these tooltips may not run in the next mode.
    for (ToolTip* toolTip : m_Instance->Object().GetAllBelow<ToolTip>()) toolTip->DisableImmediate();
    for (Window* window : Windows())
        if (window->m_ClosesOnStateChange) window->CloseOnStateChange();
}

void GameUI::CloseAllWindows() {
    ClosePanelsWhenSwitchingModes();
    for (Window* window : Windows())
        if (window->IsActiveAndEnabled()) window->CloseOnStateChange();
}

void GameUI::CloseSaveLoadPanels() {
    ActivePanels::Hide(WindowGroup::SaveLoad);
}

void GameUI::CloseSandboxDropdownPanels() {
    ActivePanels::Hide(WindowGroup::EditorDropDown);
}

bool GameUI::SaveLoadPanelIsActive() {
    return ActivePanels::AnyInGroup(WindowGroup::SaveLoad);
}

// Nothing calls this at present.
bool GameUI::SandboxDropdownPanelIsActive() {
    return ActivePanels::AnyInGroup(WindowGroup::EditorDropDown);
}

bool GameUI::LevelEndPanelIsActive() {
    return ActivePanels::AnyInGroup(WindowGroup::LevelEnd);
}

bool GameUI::PopupIsActive() {
    return ActivePanels::AnyInGroup(WindowGroup::PopUp);
}

void GameUI::ToggleLevelInfoPanel() {
    if (Panel_LevelInfo* full = FullLevelInfo())
        return full->IsActiveAndEnabled() ? full->Close() : full->Open();
    if (m_Instance->m_LevelInfoLite->IsActiveAndEnabled()) return m_Instance->m_LevelInfoLite->OnCancel();
    ShowLevelInfoLite();
    InterfaceAudio::Play("ui_menubar_gen_on");
}

// Nothing calls this at present. The game uses ToggleLevelInfoPanel.
void GameUI::EnableLevelInfoPanel() {
    if (Panel_LevelInfo* full = FullLevelInfo()) return full->Open();
    ShowLevelInfoLite();
}

void GameUI::OnLayoutLoaded() {
    ClearMessages();
    // These tooltips hide themselves after some seconds, but not while their bar is hidden.
    m_Instance->m_TopBar->DisableAllMobileToolTips();
    m_Instance->m_BottomBar->DisableAllMobileToolTips();
    HideAll(m_Instance->m_HydraulicsController, m_Instance->m_CampaignTutorial, m_Instance->m_PointOfView);
}

void GameUI::RefreshTexts() {
    for (TextRefreshListener* panel : m_Instance->Object().GetAllBelow<TextRefreshListener>())
        panel->RefreshTexts();
}

void GameUI::OnLanguageChanged() {
    ClassicCampaigns::Instance().Translate();
    const GameUI& ui = *m_Instance;
    RefreshTexts();
    ui.m_TopBar->ForceBudgetTextToUpdate();
    ui.m_SandboxEditVehicle->ForceVehicleDropdownRefresh();
    ui.m_SandboxEditZedAxisVehicle->ForceVehicleDropdownRefresh();
    SandboxUndo::RefreshEditInfoForSelectedItem();
    if (ui.m_SandboxSettings->IsActiveAndEnabled()) ui.m_SandboxSettings->PopulateThemeDropdown();
    SandboxUndo::RefreshSandboxPanels();
    ClearMessages();                 // messages are still in the old language
    engine::SkipDrawingThisFrame();  // finding the new words' sizes has taken long enough
}

void GameUI::ToggleHud() {
    HudIsActive() ? DisableHud() : EnableHud();
}

bool GameUI::HudIsActive() {
    return m_Instance->m_TopBar->IsActiveAndEnabled() || m_Instance->m_LiveStress->IsActiveAndEnabled();
}

void GameUI::DisableHud() {
    HideAll(m_Instance->m_TopBar, m_Instance->m_BottomBar, m_Instance->m_LiveStress,
            m_Instance->m_PointOfView);  // belongs to a button of the top bar
    m_DisableHud = true;
}

void GameUI::EnableHud() {
    const GameState state = GameStateManager::GetState();
    m_Instance->m_TopBar->Object().SetActive(true);
    m_Instance->m_LiveStress->Object().SetActive(state == GameState::SIM);
    m_Instance->m_BottomBar->Object().SetActive(state == GameState::BUILD);
    m_DisableHud = false;
}

void GameUI::DuckScreenForPanel() {
    m_Instance->m_ScreenDuck->SetActive(true);
    m_NumDucksActive++;
}

void GameUI::UnDuckScreenForPanel() {
    if (m_NumDucksActive > 0 && --m_NumDucksActive == 0) m_Instance->m_ScreenDuck->SetActive(false);
}
