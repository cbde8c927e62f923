#include "tests/online/ExampleEdition.h"

#include "engine/content/FieldValues.h"
#include "engine/ui/controls/Button.h"
#include "foundation/GameStateManager.h"
#include "game/WebFeatures.h"
#include "online/client/ResponseData.h"
#include "online/client/TnManager.h"
#include "online/rankings/LeaderBoards.h"
#include "online/rankings/WeeklyChallenges.h"
#include "progress/Profile.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "ui/build/results/Panel_LevelComplete.h"
#include "ui/menus/campaign/Panel_Campaign.h"
#include "ui/menus/main/Panel_MainMenuFeaturedLevel.h"
#include "ui/menus/main/Panel_MainMenuNew.h"
#include "ui/online/rankings/Panel_Leaderboards.h"
#include "ui/online/rankings/Panel_LevelCompleteLeaderboard.h"
#include "ui/online/workshop/WorkshopItemSlot.h"
#include "ui/settings/Panel_Settings.h"
#include "ui/widgets/Panel_TabButton.h"

FIELDS_OF_DERIVED(ExampleEdition, AuthenticationProvider, m_Token)

// A real platform may answer later, or with AuthenticatedFail.
void ExampleEdition::Authenticate() {
    Authenticated(m_Token);
}

void ExampleEdition::Update() {
    if (GameStateManager::GetState() == GameState::INVALID) return;  // the game hasn't booted yet
    if (!std::exchange(m_HasStarted, true)) Start();
    // At the start, and again when the service no longer accepts the token.
    if (TnManager::m_Instance->m_State == TnManager::State::NeedsAuthentication) Authenticate();
    ShowHiddenButtons();
    ShowChallenge();
    ShowLevelLeaderboard();
}

void ExampleEdition::Start() {
    WebFeatures::Start();
    Panel_MainMenuNew& menu = *GameUI::m_Instance->m_MainMenuNew;
    menu.m_Leaderboards.m_Button->m_OnClick.Add(this, [&menu] {
        menu.Close(false);
        GameUI::m_Instance->m_Leaderboards->Open(Profile::m_LastLoadedCampaignLevelId);
    });
}

// Runs in every frame, as panels hide these buttons when they first appear.
void ExampleEdition::ShowHiddenButtons() {
    const GameUI& ui = *GameUI::m_Instance;
    const Panel_MainMenuNew& menu = *ui.m_MainMenuNew;
    SetButtonsShown(true, {menu.m_CommunityButton.m_Button, menu.m_GalleryButton.m_Button,
                           menu.m_TwitchButton, menu.m_Leaderboards.m_Button,
                           ui.m_TopBar->m_SandboxWorkshopButton, ui.m_Campaign->m_MyRankingsButton});
    SetShown(*ui.m_Settings->m_TwitchTab, true);
}

// The tile of this week's challenge in the main menu.
void ExampleEdition::ShowChallenge() {
    Panel_MainMenuFeaturedLevel& tile = *GameUI::m_Instance->m_MainMenuNew->m_FeaturedLevelPanel;
    const auto live = WeeklyChallenges::GetLiveWeeklyChallenge();
    if (live && live != tile.m_WorkshopItemSlot->m_Item) tile.Init(live->id);
    SetShown(tile, live != nullptr);
}

// The small leaderboard of a passed level. The dialog beside it hides it when it opens.
void ExampleEdition::ShowLevelLeaderboard() {
    const Panel_LevelComplete& dialog = *GameUI::m_Instance->m_LevelComplete;
    if (!dialog.m_Open || IsShown(*dialog.m_LeaderboardPanel)) return;
    if (!LeaderBoards::CurrentLevelAllowsLeaderboards()) return;
    dialog.m_LeaderboardPanel->Open();
    dialog.m_LeaderboardPanel->ForceRefresh();
}
