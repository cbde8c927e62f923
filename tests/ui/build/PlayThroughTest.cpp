/*
 * Plays a level through in one long test, in which each chapter goes on from the bridge and the
 * screen that the one before has left. The costs tie the chapters together: the deck's price has
 * to return after the undo and after the failed run, and the price with the truss after the bridge
 * is loaded. Between them, the interface is checked in each important state on several screens and
 * in all languages. The helpers wait for buttons and for the camera, as most steps change what can
 * be clicked.
 */
#include <algorithm>
#include <utility>

#include "engine/core/Time.h"
#include "engine/platform/Driver.h"
#include "engine/platform/Screen.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Element.h"
#include "foundation/GameManager.h"
#include "foundation/GameState.h"
#include "foundation/Localize.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "tests/Story.h"
#include "tests/ui/build/Valley.h"
#include "ui/GameUI.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "ui/build/results/Panel_LevelComplete.h"
#include "ui/build/results/Panel_LevelFailed.h"
#include "view/CameraInterpolate.h"

namespace Driver = engine::Driver;

// One level from the first piece to the saved bridge, with nothing but what players can click.
class PlayThroughTest : public Valley {
  protected:
    // Checks that the interface, as it is now, fits on three screens in every language. Ends with English.
    static void ExpectEverythingFits(const char* moment) {
        // The size is kept and set again at the end, because the test goes on playing on the same
        // screen.
        const Vector2 size = engine::Screen::Size();
        for (const auto& [width, height] : {std::pair(1024, 768), {1280, 720}, {2520, 1080}}) {
            engine::Screen::SetSize(width, height);
            // Counts down so that language 0 comes last. The texts compared later, such as
            // "Budget: $4,500", are in that language.
            for (int language = static_cast<int>(Language::PORTUGUESE); language >= 0; language--) {
                Localize::SwitchToLanguage(static_cast<Language>(language));
                // Has the budget's text written again, so that it is measured in the language just
                // chosen.
                Ui().m_TopBar->ForceBudgetTextToUpdate();
                Driver::RunFrames();
                EXPECT_EQ(engine::CheckInterface(), Names()) << moment << ", " << width << ", " << language;
            }
        }
        engine::Screen::SetSize(static_cast<int>(size.x), static_cast<int>(size.y));
        Driver::RunFrames();
    }
    static void WaitFor(std::string_view button) {
        // The camera has to rest as well, or a later click at a place in the level could miss. The
        // wait gives up after 30 seconds and names the button.
        EXPECT_TRUE(RunUntil([&] { return CanClick(button) && !CameraInterpolate::IsActive(); }, 30.0))
            << button;
        Driver::RunSeconds(0.3);
    }
    static void ChooseInMenu(std::string_view entry) {
        // The entry can only be clicked once the menu is open, hence the pause after each click.
        for (const std::string_view button : {std::string_view("TopBar/MainMenuButton"), entry}) {
            Click(button);
            Driver::RunSeconds(0.3);
        }
    }
};

TEST_F(PlayThroughTest, ALevelIsBuiltFailedMendedAndPassed) {
    Story story;
    CHAPTER(story, "The deck is built.");
    OpenValley();
    Click("AutoTriangulateSelectedButton");
    BuildDeck();
    EXPECT_EQ(TextOf("CostText"), "$1,600");
    EXPECT_EQ(TextOf("BudgetText"), "Budget: $4,500");

    CHAPTER(story, "Steel exceeds the budget, and is undone.");
    Click("SteelButton");
    Build({{0, 5}, {0, 7.5f}, {4, 7.5f}, {8, 7.5f}, {8, 5}});
    EXPECT_EQ(TextOf("CostText"), "$4,720");
    // 4,720 is 220 more than 4,500, which is 4.9 percent and is shown as 5.
    EXPECT_EQ(TextOf("OverbudgetText"), "5% over budget");
    // The warning sounds once for the whole step, not once for each piece.
    EXPECT_EQ(std::ranges::count(TakeSounds(), "ui_overBudget"), 1);
    ExpectEverythingFits("building");
    // The five points above make four beams, and each takes one undo.
    for (int i = 0; i < 4; i++) Click("UndoButton");
    EXPECT_EQ(TextOf("CostText"), "$1,600");
    EXPECT_FALSE(Ui().m_TopBar->m_OverbudgetPanel->IsActive());

    CHAPTER(story, "The run is sped up and paused.");
    Click("SimButton");
    WaitFor("ExitSimButton");
    Click("FasterButton");
    EXPECT_EQ(engine::Time::Scale(), 2.0f);
    Click("PauseSimButton");
    // The place is noted during the pause. The many frames of the check below, and the click on
    // the slower button, must not move the vehicle.
    const Vector2 pausedAt = Vehicles::m_Vehicles[0]->GetTransform().Position().XY();
    ExpectEverythingFits("running");
    Click("SlowerButton");
    EXPECT_EQ(Vehicles::m_Vehicles[0]->GetTransform().Position().XY(), pausedAt);
    Click("UnPauseSimButton");
    // The slower button was pressed in the pause, so its effect shows only now: the run goes on at
    // 1 instead of 2.
    EXPECT_EQ(engine::Time::Scale(), 1.0f);

    CHAPTER(story, "The deck alone fails.");
    WaitFor("LevelFailed/RetryButton");
    EXPECT_NE(TextOf("FailReasonText"), "");
    EXPECT_EQ(Ui().m_LevelFailed->m_Root->Size(), Vector2(400.0f, 200.0f));
    ExpectEverythingFits("failed");
    Click("LevelFailed/RetryButton");
    WaitFor("SimButton");
    EXPECT_EQ(State(), GameState::BUILD);
    EXPECT_FALSE(GameUI::LevelEndPanelIsActive());
    // The failed run must leave the bridge as it was built, so the cost is that of the deck again.
    EXPECT_EQ(TextOf("CostText"), "$1,600");

    CHAPTER(story, "With a truss, the level is passed.");
    Click("WoodButton");
    BuildTruss();
    Click("SimButton");
    WaitFor("LevelComplete/RetryButton");
    EXPECT_TRUE(Ui().m_LevelComplete->m_UnderBudgetUnbreakingIcon->IsActive());
    EXPECT_EQ(Ui().m_LevelComplete->m_LevelCompleteRectTransform->Size(), Vector2(400.0f, 220.0f));
    ExpectEverythingFits("passed");
    Click("LevelComplete/RetryButton");
    WaitFor("SimButton");
    // The truss adds 2,451 to the deck's 1,600, and the sum stays within the budget of 4,500.
    EXPECT_EQ(TextOf("CostText"), "$4,051");

    CHAPTER(story, "The bridge is saved, deleted and loaded.");
    // In the sandbox, the menu would save the level instead of the bridge.
    GameManager::SetGameMode(GameMode::CAMPAIGN);
    ChooseInMenu("PauseMenu/Save");
    // The name in the field is accepted as it stands.
    Click("PopUpInputField/OkButton");
    Click("TrashButton");
    Click("PopUpMessage/OkButton");
    // A cost of 0 proves that the bridge is gone, so the cost at the end can only come from the
    // loaded one.
    EXPECT_EQ(TextOf("CostText"), "$0");
    ChooseInMenu("PauseMenu/Load");
    // Past AutoSave and the two for the lowest budgets.
    for (int i = 0; i < 3; i++) engine::Driver::PressKey(engine::KeyCode::DownArrow);
    Click("LoadBridge/LoadButton");
    EXPECT_EQ(TextOf("CostText"), "$4,051");
}
