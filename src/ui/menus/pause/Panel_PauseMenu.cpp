/*
 * Pauses what runs in the level while the menu is open and offers the entries that fit the current
 * state and mode. Opened pauses sounds, simulation or time and builds the list; Closed undoes the
 * pausing. In between, Update passes keys to MenuSlots, and LateUpdate hides the entries while
 * another window is on top. Handlers that leave the level ask first where something could be lost,
 * then switch the state and call Close.
 */
#include "ui/menus/pause/Panel_PauseMenu.h"

#include "bridge/Bridge.h"
#include "engine/content/FieldValues.h"
#include "engine/core/Time.h"
#include "engine/platform/Window.h"
#include "engine/ui/Element.h"
#include "engine/ui/Label.h"
#include "foundation/GameManager.h"
#include "foundation/GameStateManager.h"
#include "foundation/Localize.h"
#include "game/GameStateMainMenu.h"
#include "game/build/GameStateBuild.h"
#include "level/Sandbox.h"
#include "online/rankings/WeeklyChallenges.h"
#include "progress/Campaign.h"
#include "progress/CampaignTutorial.h"
#include "sim/GameStateSim.h"
#include "streaming/KeloTwitch.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/build/bars/Panel_PointOfView.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "ui/build/dialogs/Panel_LevelInfo.h"
#include "ui/build/help/Panel_CampaignTutorial.h"
#include "ui/menus/ActivePanels.h"
#include "ui/menus/MenuKeys.h"
#include "ui/menus/pause/MenuSlot.h"
#include "ui/menus/pause/MenuSlots.h"
#include "ui/popups/PopUpMessage.h"
#include "ui/settings/Panel_Settings.h"
#include "view/audio/AudioMixerManager.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF_DERIVED(Panel_PauseMenu, MenuWindow, m_Panel, m_Resume, m_SkipTutorial, m_Save, m_Load, m_Settings,
                  m_Campaign, m_Workshop, m_MainMenu)

namespace {

// Only shown entries join the MenuSlots list, so the keys can't reach a hidden one. The order of
// the calls is the order in which the keys step through the entries.
void ShowEntry(MenuSlot& entry, bool isShown) {
    SetShown(entry, isShown);
    if (isShown) MenuSlots::Add(entry);
}

// The dark area behind the menu blocks clicks on the bars. The menu button is lifted above it, so that the
// button that has opened the menu can also close it.
void SetMenuButtonOnTop(bool isOnTop) {
    GameUI::m_Instance->m_TopBar->m_MainMenuButton->GetElement().m_IsOnTop = isOnTop;
}

}  // namespace

void Panel_PauseMenu::Created() {
    ConnectEntry(*m_Resume->m_Button, &Panel_PauseMenu::OnResume);
    ConnectEntry(*m_SkipTutorial->m_Button, &Panel_PauseMenu::OnSkipTutorial);
    ConnectEntry(*m_Save->m_Button, &Panel_PauseMenu::OnSaveGame);
    ConnectEntry(*m_Load->m_Button, &Panel_PauseMenu::OnLoadGame);
    ConnectEntry(*m_Settings->m_Button, &Panel_PauseMenu::OnSettings);
    ConnectEntry(*m_Campaign->m_Button, &Panel_PauseMenu::OnCampaign);
    ConnectEntry(*m_Workshop->m_Button, &Panel_PauseMenu::OnWorkshop);
    ConnectEntry(*m_MainMenu->m_Button, &Panel_PauseMenu::OnMainMenu);
}

void Panel_PauseMenu::Opened() {
    const GameUI& ui = *GameUI::m_Instance;
    AudioMixerManager::PauseSFX();
    BuildEntries();
    if (GameStateManager::GetState() == GameState::SIM) GameStateSim::Pause();
    // In the main menu state a level plays behind the menu without the simulation state, so time
    // itself is stopped. Closed sets the scale back to 1.
    if (GameStateManager::GetState() == GameState::MAIN_MENU) engine::Time::SetScale(0.0f);
    if (CampaignTutorial::IsRunning()) ui.m_CampaignTutorial->PauseTweens();
    SetShown(*ui.m_PointOfView, false);
    FadeIn();
}

void Panel_PauseMenu::Closed() {
    // When the program is ending there is nothing to resume, and the objects used below may
    // already be going away.
    if (engine::Window::IsEnding()) return;
    if (GameStateManager::GetState() == GameState::SIM) GameStateSim::UnPause();
    if (GameStateManager::GetState() == GameState::MAIN_MENU) engine::Time::SetScale(1.0f);
    // Asked after UnPause above, so that it sees how the simulation was left. If the bridge is
    // still paused, its own sounds stay paused and only the others resume.
    if (Bridge::IsSimulationPaused())
        AudioMixerManager::UnPauseNonSimulationSFX();
    else
        AudioMixerManager::UnPauseSFX();
    if (CampaignTutorial::IsRunning()) GameUI::m_Instance->m_CampaignTutorial->ResumeTweens();
    SetMenuButtonOnTop(false);
}

void Panel_PauseMenu::BuildEntries() {
    const GameState state = GameStateManager::GetState();
    const GameMode mode = GameManager::GetGameMode();
    const bool isTutorial = GameManager::IsCurrentLevelTutorial();
    // Saving and loading are offered while building, not during a simulation. A normal campaign
    // level in the build state gets resume, save, load, settings, campaign and main menu, so the
    // indices run from 0 to 5; in the simulation state save and load drop out and four entries
    // remain.
    const bool hasFiles = (state == GameState::BUILD || state == GameState::SANDBOX) && !isTutorial;
    // Must come before the first ShowEntry, which adds to the list. Otherwise the entries of the
    // last opening would stay in it.
    MenuSlots::Init();
    ShowEntry(*m_Resume, true);
    ShowEntry(*m_SkipTutorial, isTutorial);
    ShowEntry(*m_Save, hasFiles);
    ShowEntry(*m_Load, hasFiles);
    ShowEntry(*m_Settings, true);
    ShowEntry(*m_Workshop,
              mode == GameMode::WORKSHOP && !WeeklyChallenges::IsAWeeklyChallenge(GameManager::GetLevelId()));
    ShowEntry(*m_Campaign, mode == GameMode::CAMPAIGN && !isTutorial);
    ShowEntry(*m_MainMenu, true);
    UpdateSaveAndLoadLabels();
    MenuSlots::MaybeResetSelectedSlot(Object());
}

// Replaces the list that Opened has just built, which is why it has to run after the object is
// activated.
void Panel_PauseMenu::OnlyShowResume() {
    MenuSlots::Init();
    ShowEntry(*m_Resume, true);
    for (const auto& entry : {m_SkipTutorial, m_Save, m_Load, m_Settings, m_Campaign, m_Workshop, m_MainMenu})
        ShowEntry(*entry, false);
}

void Panel_PauseMenu::UpdateSaveAndLoadLabels() {
    // The mode decides, not the state, so a sandbox level keeps the layout texts while it is in
    // the build state.
    const bool isLayout = GameManager::GetGameMode() == GameMode::SANDBOX;
    m_Save->m_Text->SetKey(isLayout ? "PAUSEMENU_SAVE_LAYOUT" : "PAUSEMENU_SAVE_BRIDGE");
    m_Load->m_Text->SetKey(isLayout ? "PAUSEMENU_LOAD_LAYOUT" : "PAUSEMENU_LOAD_BRIDGE");
}

void Panel_PauseMenu::Update() {
    // Closing and handling the entries exclude each other within a frame. The check of m_Panel
    // keeps keys from working on entries that are hidden under another window.
    if (ReadsKeys() && m_Panel->IsActive()) MenuKeys::Cancels() ? Close() : MenuSlots::ProcessInput();
    MenuSlots::UpdateSelectedSlot();
    UpdateSaveAndLoadLabels();
}

void Panel_PauseMenu::LateUpdate() {
    // Done after the updates, so a window opened or closed in this frame already counts. It also
    // means that m_Panel is still inactive in the frame in which the window above goes away, so
    // the key press that closed that window doesn't close this menu as well.
    const bool isTop = ActivePanels::IsTopPanel(Object());
    m_Panel->SetActive(isTop);
    SetMenuButtonOnTop(isTop);
}

void Panel_PauseMenu::Close() {
    FadeOut();
    InterfaceAudio::Play("ui_window_close");
}

void Panel_PauseMenu::OnResume() {
    InterfaceAudio::Play("ui_menu_select");
    Close();
}

void Panel_PauseMenu::OnSkipTutorial() {
    InterfaceAudio::Play("ui_menu_select");
    // Read before the tutorial is advanced, because the answer belongs to the tutorial that the
    // next call leaves.
    const bool leadsToLevel = CampaignTutorial::GetLevelToLoadOnComplete() != nullptr;
    GameStateSim::AdvanceFromTutorial();
    if (leadsToLevel && !IsShown(*GameUI::m_Instance->m_LevelInfo)) GameStateBuild::ShowLevelInfoPanel();
    Close();
}

void Panel_PauseMenu::OpenFileDialog(bool saves) {
    ShowFileDialog(saves);
    InterfaceAudio::Play("ui_window_open");
    Close();
}

void Panel_PauseMenu::OnSettings() {
    InterfaceAudio::Play("ui_window_open");
    // The menu stays open below the settings. LateUpdate hides its panel until they are closed,
    // and the game remains paused.
    GameUI::m_Instance->m_Settings->Open();
}

void Panel_PauseMenu::OnCampaign() {
    InterfaceAudio::Play("ui_window_open");
    // The exit runs as a callback, so if the player declines, neither the state nor this menu
    // changes.
    MaybeConfirmLeaveLevel([this] { ExitToCampaignMenu(); });
}

void Panel_PauseMenu::OnWorkshop() {
    InterfaceAudio::Play("ui_window_open");
    MaybeConfirmLeaveLevel([this] { ExitToWorkshop(); });
}

void Panel_PauseMenu::OnMainMenu() {
    // The second of two possible questions, about unsaved sandbox changes. Unviewed Twitch
    // suggestions are asked about first, and this runs only once that is confirmed, so a player
    // with both sees two popups in turn.
    const auto exit = [this] {
        if (GameManager::GetGameMode() != GameMode::SANDBOX || !Sandbox::m_UnsavedChanges)
            return ExitToMainMenu();
        InterfaceAudio::Play("ui_window_open");
        PopUpMessage::AskBeforeLoss(Localize::Get("POPUP_EXIT_SANDBOX_LOSE_CHANGES"),
                                    [this] { ExitToMainMenu(); });
    };
    if (!KeloTwitch::SessionIsActiveWithUnviewedSuggestions()) return exit();
    InterfaceAudio::Play("ui_window_open");
    KeloTwitch::ConfirmLeaveLevel(exit);
}

void Panel_PauseMenu::ExitToCampaignMenu() {
    // Set before the switch, so that the main menu state finds the level when it is entered.
    GameStateMainMenu::m_SelectCampaignLevelOnEnter = Campaign::m_CurrentLevel;
    GameStateManager::SwitchToState(GameState::MAIN_MENU);
    Close();
}

void Panel_PauseMenu::ExitToWorkshop() {
    // The simulation is left at once, before ReturnToWorkshop runs, so that the return doesn't
    // start from a running simulation.
    if (GameStateManager::GetState() == GameState::SIM)
        GameStateManager::SwitchToStateImmediate(GameState::BUILD);
    ReturnToWorkshop();
    Close();
}

void Panel_PauseMenu::ExitToMainMenu() {
    GameStateManager::SwitchToState(GameState::MAIN_MENU);
    Close();
}
