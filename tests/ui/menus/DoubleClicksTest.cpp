#include <map>

#include "bridge/joints/BridgeJoints.h"
#include "engine/ui/Element.h"
#include "engine/ui/Interface.h"
#include "engine/ui/controls/Button.h"
#include "level/SandboxItems.h"
#include "level/editor/SandboxSelectionSet.h"
#include "tests/ui/menus/Menus.h"
#include "ui/build/results/Panel_LevelComplete.h"
#include "ui/build/results/Panel_LevelFailed.h"
#include "ui/menus/main/Panel_MainMenuNew.h"

using namespace engine;

namespace {

// A menu whose buttons are tried, and the way to it.
struct Menu {
    const char* name;
    std::function<void()> start;
    std::vector<const char*> way;  // the buttons to click after `start`
    const char* root;              // the panel whose buttons are tried
};

// A double click on a button has to end where a single click leads: the second click must not press what has
// appeared in the same place.
class DoubleClicks : public Menus, public testing::WithParamInterface<size_t> {
  protected:
    static void StartAtMainMenu() {
        GoTo(GameState::MAIN_MENU);
        Ui().m_MainMenuNew->Open(false);
    }
    static void StartBuilding() { OpenLevel("1-01"); }
    static void StartEditing() {
        OpenLevel("FirstBridge");
        GoTo(GameState::SANDBOX);
    }
    static void StartWithPassedLevel() {
        StartBuilding();
        StartRun();
        Ui().m_LevelComplete->Open();
    }
    static void StartWithFailedLevel() {
        StartBuilding();
        StartRun();
        Ui().m_LevelFailed->Open();
    }

    static std::vector<Menu> AllMenus() {
        return {{"MainMenu", StartAtMainMenu, {}, "MainMenuNew"},
                {"Credits", StartAtMainMenu, {"CreditsButton"}, "Credits"},
                {"Settings", StartAtMainMenu, {"SettingsMobileButton"}, "Settings"},
                {"Campaign", StartAtMainMenu, {"CampaignButton"}, "Campaign"},
                {"Achievements", StartAtMainMenu, {"CampaignButton", "AchievementsButton"}, "Achievements"},
                {"Tutorials", StartAtMainMenu, {"CampaignButton", "ReplayTutorialButton"}, "ReplayTutorial"},
                {"LevelInfo", StartAtMainMenu, {"CampaignButton", "Campaign/PlayButton"}, "LevelInfo"},
                {"Building", StartBuilding, {}, "TopBar"},
                {"Pause", StartBuilding, {"MainMenuButton"}, "PauseMenu"},
                {"SettingsInLevel", StartBuilding, {"MainMenuButton", "PauseMenu/Settings"}, "Settings"},
                {"Load", StartBuilding, {"MainMenuButton", "PauseMenu/Load"}, "LoadBridge"},
                {"Passed", StartWithPassedLevel, {}, "LevelComplete"},
                {"Failed", StartWithFailedLevel, {}, "LevelFailed"},
                {"Editing", StartEditing, {}, "TopBar"},
                {"PauseInEditor", StartEditing, {"MainMenuButton"}, "PauseMenu"},
                {"SaveLevel", StartEditing, {"MainMenuButton", "PauseMenu/Save"}, "SaveSandboxLayout"}};
    }

    // Describes where the player is, so that two places can be compared.
    static std::string Place() {
        std::string place = std::to_string(static_cast<int>(State()));
        for (const std::string& panel : OpenPanels()) place += " " + panel;
        if (State() == GameState::MAIN_MENU) return place;  // whichever level is behind the menu
        return place + ", level " + Campaign::GetCurrentLevelId() + ", joints " +
               std::to_string(BridgeJoints::m_Joints.size()) + ", items " +
               std::to_string(SandboxItems::m_Items.size()) + ", selected " +
               std::to_string(SandboxSelectionSet::m_Items.size());
    }

    static SceneObject* Root(const Menu& menu) {
        for (SceneObject* panel : Ui().Object().Children())
            if (panel->name == menu.root) return panel;
        return nullptr;
    }

    static void Open(const Menu& menu) {
        while (!ActivePanels::None()) ActivePanels::m_Panels.back()->SetActive(false);
        menu.start();
        Settle();
        for (const char* path : menu.way) Click(path);
        ASSERT_TRUE(Root(menu)->IsActiveInTree()) << Place();
    }

    static std::map<std::string, Vector2> Buttons(const Menu& menu) {
        std::map<std::string, Vector2> places;
        for (const Button* button : Root(menu)->GetAllBelow<Button>()) {
            const Vector2 middle = button->GetElement().PixelRect().Center();
            const std::vector<SceneObject*> hits = HitTest(middle);
            const bool isInFront = !hits.empty() && hits.front()->GetInParents<Button>() == button;
            // ExitMobileButton would end the program.
            if (isInFront && button->IsInteractable() && button->Object().name != "ExitMobileButton")
                places[button->Object().name] = middle;
        }
        return places;
    }

    // Where one click leads, or two if `second` is set: the seconds between them.
    static std::string PlaceAfter(const Menu& menu, Vector2 button, std::optional<double> second) {
        Open(menu);
        Driver::MoveTo(button);
        Driver::Press();
        Driver::Release();
        if (second) {
            Driver::RunSeconds(*second);
            Driver::Press();
            Driver::Release();
        }
        Driver::RunSeconds(3.0);
        return Place();
    }
};

TEST_P(DoubleClicks, LeadWhereOneClickLeads) {
    const Menu menu = AllMenus()[GetParam()];
    SCOPED_TRACE(menu.name);
    Open(menu);
    const std::string before = Place();
    int ways = 0;
    for (const auto& [name, place] : Buttons(menu)) {
        const std::string once = PlaceAfter(menu, place, {});
        if (once == before) continue;  // it only selects something, which a double click may then open
        ways++;
        // After 0.05 s the old window is still fading out, after 0.3 s it has gone.
        for (const double second : {0.05, 0.3})
            EXPECT_EQ(PlaceAfter(menu, place, second), once) << name << " after " << second << " s";
    }
    EXPECT_GT(ways, 0);
    TakeLogged("");  // messages about what was clicked don't matter here
}

// One test for each of the 16 entries in AllMenus.
INSTANTIATE_TEST_SUITE_P(OfEveryMenu, DoubleClicks, testing::Range<size_t>(0, 16));

}  // namespace
