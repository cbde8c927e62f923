/*
 * Checks the pause menu as a player meets it, through keys, clicks and pointer moves. Most tests
 * enter a level with PlayLevel, open the menu with Escape, and compare its entries, the time scale
 * and the paused sound effects with what the moment calls for. The game mode, the tutorial's id
 * and unsaved changes are global state, which the tests set directly instead of playing their way
 * there. Timing matters: PressKey and Click let frames pass until the menu is at rest, while
 * Driver::PressKey alone catches it halfway.
 */
#include "engine/core/Time.h"
#include "engine/platform/Window.h"
#include "engine/ui/Label.h"
#include "level/Sandbox.h"
#include "online/rankings/WeeklyChallenges.h"
#include "online/workshop/Workshop.h"
#include "progress/CampaignTutorial.h"
#include "tests/ui/menus/Menus.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "ui/menus/pause/MenuSlot.h"
#include "ui/menus/pause/MenuSlots.h"
#include "ui/menus/pause/Panel_PauseMenu.h"
#include "ui/online/workshop/Panel_Workshop.h"
#include "view/audio/AudioMixerManager.h"

using namespace engine;

namespace {

// Panel_PauseMenu, the menu that Escape opens in a level.
class PauseMenu : public Menus {
  protected:
    static Panel_PauseMenu& Menu() { return *Ui().m_PauseMenu; }
    static void PlayLevel() {
        Click("MainMenuNew/CampaignButton");
        Click("Campaign/PlayButton");
        Click("LevelInfo/Cancel");
        Driver::MoveTo({4, 300});  // away from the menu's entries
    }
    // The entries from top to bottom. The keys have to visit them in the same order.
    static Names Entries() {
        // The names are gathered twice, from the slots below the menu's object and from
        // MenuSlots::m_Slots, so a difference between the two orders is reported in each test that
        // asks for the entries.
        Names shown, visited;
        for (const MenuSlot* slot : Menu().Object().GetAllBelow<MenuSlot>())
            shown.push_back(slot->m_Text->Text());
        for (const auto& slot : MenuSlots::m_Slots) visited.push_back(slot->m_Text->Text());
        EXPECT_EQ(shown, visited);
        return shown;
    }
    // The second Escape closes the menu again, so the caller can change the mode or the run and
    // ask once more.
    static Names EntriesAfterEscape() {
        PressKey(KeyCode::Escape);
        const Names entries = Entries();
        PressKey(KeyCode::Escape);
        return entries;
    }
};

TEST_F(PauseMenu, OffersWhatFitsTheLevelAndTheMoment) {
    PlayLevel();
    EXPECT_EQ(EntriesAfterEscape(),
              (Names{"Resume", "Save bridge", "Load bridge", "Settings", "Back to the levels", "Main menu"}));
    StartRun();
    EXPECT_EQ(EntriesAfterEscape(), (Names{"Resume", "Settings", "Back to the levels", "Main menu"}));
    StopRun();
    // From here on, the same level passes for the tutorial,
    // for a level of the editor, and for one of the workshop.
    World(1).m_Levels[0].m_Id = CampaignTutorial::m_LevelId;
    EXPECT_EQ(EntriesAfterEscape(), (Names{"Resume", "Skip the tutorial", "Settings", "Main menu"}));
    GameManager::SetGameMode(GameMode::SANDBOX);
    EXPECT_EQ(EntriesAfterEscape(), (Names{"Resume", "Save level", "Load level", "Settings", "Main menu"}));
    GameManager::SetGameMode(GameMode::WORKSHOP);
    Workshop::m_LastPlayedWorkshopItem = std::make_shared<ResponseData::Item>();
    EXPECT_EQ(EntriesAfterEscape(), (Names{"Resume", "Save bridge", "Load bridge", "Settings",
                                           "Back to the workshop", "Main menu"}));
    // The same item is now a weekly challenge, too, and that alone takes away the way back to the
    // workshop.
    WeeklyChallenges::m_WeeklyChallenges.push_back(Workshop::m_LastPlayedWorkshopItem);
    EXPECT_EQ(EntriesAfterEscape(), (Names{"Resume", "Save bridge", "Load bridge", "Settings", "Main menu"}));
}

TEST_F(PauseMenu, KeysAndPointerShareOneSelection) {
    PlayLevel();
    PressKey(KeyCode::Escape);
    PressKey(KeyCode::Return);  // nothing is selected yet
    EXPECT_TRUE(Menu().IsActiveAndEnabled());
    // With nothing selected, Up goes to the last of the six entries, which has index 5 because
    // they count from 0.
    PressKey(KeyCode::UpArrow);
    EXPECT_EQ(MenuSlots::m_SelectedSlotIndex, 5);
    EXPECT_EQ(Driver::MoveOver("PauseMenu/Campaign"), "");
    EXPECT_EQ(MenuSlots::m_SelectedSlotIndex, 4);
    // Down goes from 4 to 5, and S, which also moves down, wraps around to 0. Return then resumes;
    // at 5 it would have led to the main menu.
    PressKey(KeyCode::DownArrow);
    PressKey(LetterKey('S'));
    TakeSounds();
    PressKey(KeyCode::Return);
    EXPECT_EQ(OpenPanels(), Names{});
    EXPECT_EQ(TakeSounds(), (Names{"ui_menu_select", "ui_window_close"}));
}

TEST_F(PauseMenu, HoldsARunUntilItHasGoneAndKeepsThePlayersOwnPause) {
    PlayLevel();
    StartRun();
    PressKey(KeyCode::Escape);
    Driver::PressKey(KeyCode::Escape);  // doesn't wait, so the menu is still closing
    EXPECT_EQ(Time::Scale(), 0.0f);
    EXPECT_TRUE(AudioMixerManager::m_PausedSFX);
    ASSERT_TRUE(RunUntil([] { return !Menu().IsActiveAndEnabled(); }));
    EXPECT_EQ(Time::Scale(), 1.0f);
    EXPECT_FALSE(AudioMixerManager::m_PausedSFX);

    // The player's own pause outlasts the menu's: after Resume, time still stands at 0, but the
    // sound effects are released.
    Ui().m_TopBar->OnPauseSim();
    PressKey(KeyCode::Escape);
    Click("PauseMenu/Resume");
    EXPECT_EQ(Time::Scale(), 0.0f);
    EXPECT_FALSE(AudioMixerManager::m_PausedSFX);

    PressKey(KeyCode::Escape);
    Click("PauseMenu/MainMenu");
    // Leaving the level drops the player's pause as well. Otherwise the main menu would stand
    // still.
    EXPECT_EQ(Time::Scale(), 1.0f);
    EXPECT_FALSE(AudioMixerManager::m_PausedSFX);
}

TEST_F(PauseMenu, ARunThatStartsByItselfBehindTheMenuWaitsForIt) {
    PlayLevel();
    PressKey(KeyCode::Escape);
    // The run begins while the menu is already open, so holding time just once, at the moment of
    // opening, wouldn't be enough.
    GameStateManager::SwitchToState(GameState::SIM);
    Settle();
    EXPECT_EQ(Time::Scale(), 0.0f);
    Click("PauseMenu/Resume");
    EXPECT_EQ(Time::Scale(), 1.0f);
    EXPECT_FALSE(AudioMixerManager::m_PausedSFX);
}

TEST_F(PauseMenu, EscapeLeavesTheSettingsFirstAndTheRunStillWaits) {
    PlayLevel();
    StartRun();
    PressKey(KeyCode::Escape);
    Click("PauseMenu/Settings");
    PressKey(KeyCode::Escape);
    EXPECT_EQ(OpenPanels(), Names{"PauseMenu"});
    EXPECT_TRUE(CanClick("PauseMenu/Resume"));
    EXPECT_EQ(Time::Scale(), 0.0f);
    EXPECT_TRUE(AudioMixerManager::m_PausedSFX);
}

TEST_F(PauseMenu, OnlyResumesAfterTheBackground) {
    engine::Window::ReportPause(true);
    Settle();
    // There is no level to save or leave in the main menu, so Resume is the one entry left.
    EXPECT_EQ(Entries(), Names{"Resume"});
    EXPECT_EQ(Time::Scale(), 0.0f);
    Click("PauseMenu/Resume");
    EXPECT_EQ(Time::Scale(), 1.0f);
    EXPECT_EQ(OpenPanels(), Names{"MainMenuNew"});

    // A phone call pauses the game while a question is open,
    // and the answer to that question leads to the main menu.
    PlayLevel();
    engine::Window::ReportPause(true);
    Settle();
    GameStateManager::SwitchToState(GameState::MAIN_MENU);
    Settle();
    EXPECT_EQ(OpenPanels(), Names{"MainMenuNew"});
}

TEST_F(PauseMenu, AsksBeforeAnUnsavedLevelIsLost) {
    Click("MainMenuNew/SandboxButton");
    Sandbox::m_UnsavedChanges = true;
    Click("TopBar/MainMenuButton");
    Click("PauseMenu/MainMenu");
    // The menu's panel is hidden while the question is open. Escape answers no and brings the
    // panel back, which the next click on it relies on.
    EXPECT_FALSE(Menu().m_Panel->IsActive());
    PressKey(KeyCode::Escape);
    EXPECT_EQ(State(), GameState::SANDBOX);
    Click("PauseMenu/MainMenu");
    Click("PopUpMessage/OkButton");
    EXPECT_EQ(State(), GameState::MAIN_MENU);
}

TEST_F(PauseMenu, SkipsTheTutorialAndLeavesARunForTheWorkshop) {
    PlayLevel();
    World(1).m_Levels[0].m_Id = CampaignTutorial::m_LevelId;
    // Skipping loads the level named here, so "2m1" proves that the tutorial's own target was used
    // and not the next level of world 1.
    CampaignTutorial::SetLevelToLoadOnComplete(&World(2).m_Levels[0]);
    PressKey(KeyCode::Escape);
    Click("PauseMenu/SkipTutorial");
    EXPECT_EQ(Campaign::GetCurrentLevelId(), "2m1");
    Click("LevelInfo/Cancel");

    GameManager::SetGameMode(GameMode::WORKSHOP);
    StartRun();
    PressKey(KeyCode::Escape);
    Click("PauseMenu/Workshop");
    // The run has to end on the way: the workshop opens over the level in BUILD, not in SIM.
    EXPECT_EQ(State(), GameState::BUILD);
    EXPECT_TRUE(Ui().m_Workshop->IsActiveAndEnabled());
}

}  // namespace
