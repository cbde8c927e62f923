#include "engine/platform/Device.h"
#include "engine/platform/Screen.h"
#include "engine/platform/Window.h"
#include "engine/text/Texts.h"
#include "engine/ui/InterfaceCheck.h"
#include "progress/AchievementData.h"
#include "progress/Profile.h"
#include "tests/ui/menus/Menus.h"
#include "ui/menus/achievements/Panel_Achievements.h"

using namespace engine;

namespace {

// Clicks through all menus, and checks after each step which windows are open.
class MenuWalk : public Menus {
  protected:
    // Clicks, and expects these windows to be open afterwards, the topmost last.
    static void Step(std::string_view path, const Names& open) {
        SCOPED_TRACE(path);
        Click(path);
        EXPECT_EQ(OpenPanels(), open);
    }
    static void VisitEverySettingsTab() {
        // Each tab, and a widget that only this tab shows.
        const std::pair<std::string, std::string> tabs[] = {{"AudioTab", "MusicVolume/Slider"},
                                                            {"ControlsTab", "ResetToDefaults"},
                                                            {"OtherTab", "Language/DropDown"},
                                                            {"CreditsTab", "CreditsPanel/Credits"},
                                                            {"GraphicsTab", "ColorBlindToggle"}};
        for (const auto& [chosen, ignored] : tabs) {
            Step("Settings/" + chosen, OpenPanels());
            for (const auto& [tab, widget] : tabs)
                EXPECT_EQ(CanClick("Settings/" + widget), tab == chosen) << chosen << ": " << widget;
        }
        EXPECT_FALSE(CanClick("Settings/TwitchTab"));
        EXPECT_FALSE(CanClick("Settings/DevTab"));
    }
};

TEST_F(MenuWalk, LeadsIntoALevelAndBackAndToTheEndOfTheProgram) {
    EXPECT_EQ(OpenPanels(), Names{"MainMenuNew"});
    Step("MainMenuNew/CreditsButton", {"MainMenuNew", "Credits"});
    Step("Credits/CancelButton", {"MainMenuNew"});
    Step("MainMenuNew/SettingsMobileButton", {"Settings"});
    Step("Settings/OK", {"MainMenuNew"});
    Step("MainMenuNew/CampaignButton", {"Campaign"});
    Step("Campaign/AchievementsButton", {"Achievements"});
    EXPECT_EQ(Driver::Click("Achievements/CancelButton"), "");
    Ui().m_Achievements->Open();  // as the button behind the closing window does when it is clicked
    Settle();
    EXPECT_EQ(OpenPanels(), Names{"Achievements"});
    Step("Achievements/CancelButton", {"Campaign"});
    Step("Campaign/ReplayTutorialButton", {"ReplayTutorial"});
    Step("ReplayTutorial/CancelButton", {"Campaign"});
    Step("Campaign/Savanna", {"Campaign"});
    Step("Campaign/PlayButton", {"LevelInfo"});
    EXPECT_EQ(State(), GameState::BUILD);
    EXPECT_EQ(Campaign::GetCurrentLevelId(), "3m1");
    Step("LevelInfo/Cancel", {});

    Step("TopBar/MainMenuButton", {"PauseMenu"});
    EXPECT_FALSE(CanClick("TopBar/SimButton"));
    Step("TopBar/MainMenuButton", {});
    Step("TopBar/MainMenuButton", {"PauseMenu"});
    Step("PauseMenu/Settings", {"PauseMenu", "Settings"});
    EXPECT_FALSE(CanClick("PauseMenu/Resume"));
    EXPECT_FALSE(CanClick("TopBar/MainMenuButton"));
    VisitEverySettingsTab();
    Step("Settings/Cancel", {"PauseMenu"});
    Step("PauseMenu/Resume", {});
    Step("TopBar/MainMenuButton", {"PauseMenu"});
    Step("PauseMenu/Save", {"PopUpInputField"});  // the first bridge of a level only needs a name
    Step("PopUpInputField/CancelButton", {});
    Step("TopBar/MainMenuButton", {"PauseMenu"});
    Step("PauseMenu/Load", {"LoadBridge"});
    Step("LoadBridge/Cancel", {});
    Step("TopBar/MainMenuButton", {"PauseMenu"});
    Step("PauseMenu/Campaign", {"Campaign"});
    EXPECT_EQ(State(), GameState::MAIN_MENU);
    EXPECT_EQ(TextOf("Campaign/LevelName"), "3-01 Hot Feet");
    Step("Campaign/CancelButton", {"MainMenuNew"});

    Click("MainMenuNew/SandboxButton");
    EXPECT_EQ(State(), GameState::SANDBOX);
    Click("TopBar/MainMenuButton");
    Step("PauseMenu/MainMenu", {"MainMenuNew"});

    EXPECT_FALSE(engine::Window::IsEnding());
    Click("MainMenuNew/ExitMobileButton");
    EXPECT_TRUE(engine::Window::IsEnding());
}

// The menus, filled with all that a player can have earned. Each of three screens takes a third of the
// languages, to save time. A small phone has the least room, and takes them all.
class FilledMenus : public Menus, public testing::WithParamInterface<size_t> {};

TEST_P(FilledMenus, ClipNothing) {
    EarnAllMarks({1, 2, 3, 4, 5});
    FakeCampaign::Complete({World(6).m_Levels[0]}, Grade::PASS);
    World(1).m_Levels[0].m_DescriptionLocID = "LEVEL_TICK_TOCK_DESC";
    // The time of the unlocking, in ticks since the year 1.
    Profile::m_LocalAchievementIDsUnlockedList[0] = 639331599000000000;
    constexpr std::pair<int, int> Screens[] = {{1680, 720}, {1280, 720}, {1024, 768}, {1334, 750}};
    const size_t phone = std::size(Screens) - 1, first = GetParam() == phone ? 0 : GetParam();
    Device::SetPhone(GetParam() == phone);
    Screen::SetSize(Screens[GetParam()].first, Screens[GetParam()].second);
    const Names languages = Texts::Languages();
    for (size_t i = first; i < languages.size(); i += GetParam() == phone ? 1 : phone) {
        const std::string& language = languages[i];
        Texts::SetLanguage(language);
        Settle();
        for (const char* path :
             {"MainMenuNew/ChallengesButton", "Campaign/ChallengesToggle", "Campaign/AchievementsButton",
              "Achievements/CancelButton", "Campaign/CancelButton"}) {
            Click(path);
            Driver::RunFrames(AchievementData::NUM_ACHIEVEMENTS);  // the list loads one picture per frame
            for (const std::string& fault : CheckInterface()) ADD_FAILURE() << language << ": " << fault;
        }
    }
}

INSTANTIATE_TEST_SUITE_P(Screens, FilledMenus, testing::Range<size_t>(0, 4));

}  // namespace
