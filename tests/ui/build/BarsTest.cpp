/*
 * Plays through the building screen as a player would, with clicks, touches, keys and frames, and
 * reads back texts, colors, places and sounds. Tests open a level first, then switch between
 * building, a run and the editor, and check that the bars follow. Much of what they touch is
 * static state, such as the budget, the profile and the list of edges, so the order of steps
 * within a test matters. Sounds gather in a list that is emptied by reading it, so a test that
 * expects certain sounds has to drop the earlier ones first.
 */
#include <tuple>
#include <utility>

#include "bridge/Bridge.h"
#include "bridge/BridgeCheat.h"
#include "bridge/Budget.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/edges/StressSamples.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/tools/GameToolMode.h"
#include "bridge/tools/clipboard/ClipboardManager.h"
#include "bridge/tools/selection/BridgeSelectionSet.h"
#include "bridge/tools/trace/ArcShape.h"
#include "bridge/tools/trace/BridgeTrace.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/platform/Device.h"
#include "engine/platform/Driver.h"
#include "engine/platform/Input.h"
#include "engine/platform/Screen.h"
#include "engine/render/Renderer.h"
#include "engine/text/Texts.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Element.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/GameManager.h"
#include "foundation/GameState.h"
#include "foundation/GameStateManager.h"
#include "foundation/Localize.h"
#include "foundation/utils/UtilsColors.h"
#include "game/input/GameStateCommonInput.h"
#include "input/Bindings.h"
#include "level/SandboxItem.h"
#include "level/SandboxItemLabel.h"
#include "progress/Campaign.h"
#include "progress/Profile.h"
#include "records/bridge/BridgeMaterialType.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "tests/bridge/DrawnEdges.h"
#include "tests/ui/build/Valley.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/build/bars/MaterialLimit.h"
#include "ui/build/bars/Panel_BottomBar.h"
#include "ui/build/bars/Panel_Clipboard.h"
#include "ui/build/bars/Panel_LiveStress.h"
#include "ui/build/bars/Panel_Materials.h"
#include "ui/build/bars/Panel_PointOfView.h"
#include "ui/build/bars/Panel_Selection.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "ui/build/bars/Panel_TraceTool.h"
#include "ui/build/tooltips/ToolTip.h"
#include "ui/build/tooltips/ToolTipText.h"
#include "ui/build/tooltips/ToolTipTextMobile.h"
#include "ui/online/workshop/Panel_WorkshopSubmit.h"
#include "ui/popups/PopUpMessage.h"
#include "ui/sandbox/Panel_SandboxResources.h"
#include "ui/sandbox/Panel_SandboxSettings.h"
#include "ui/widgets/TwoStateButton.h"
#include "view/CameraInterpolate.h"
#include "view/Cameras.h"
#include "view/PointOfViewType.h"

namespace Driver = engine::Driver;
using enum BridgeMaterialType;

// The top bar, the bottom bar with its materials and tools, and the small panels that they open.
class BarsTest : public Valley {
  protected:
    static Panel_TopBar& TopBar() { return *Ui().m_TopBar; }
    static Panel_Materials& Materials() { return *Ui().m_Materials; }
    static void ExpectRoomForFingers();
    // Sounds from before the click are thrown away first, so the result holds just what the click
    // has caused.
    static Names SoundsOfClick(std::string_view path) {
        TakeSounds();
        Click(path);
        return TakeSounds();
    }
};

TEST_F(BarsTest, SpeedStepsToBothEndsWithoutStartingTime) {
    OpenValley();
    // The speed starts at 100% and moves through 20, 50, 100, 200 and 300%. A press beyond either
    // end leaves the label as it is and sounds the error.
    const struct {
        const char *button, *label, *sound;
    } steps[] = {{"FasterButton", "200%", "ui_simulationSpeed_up"},
                 {"FasterButton", "300%", "ui_simulationSpeed_up"},
                 {"FasterButton", "300%", "ui_error"},
                 {"SlowerButton", "200%", "ui_simulationSpeed_down"},
                 {"SlowerButton", "100%", "ui_simulationSpeed_down"},
                 {"SlowerButton", "50%", "ui_simulationSpeed_down"},
                 {"SlowerButton", "20%", "ui_simulationSpeed_down"},
                 {"SlowerButton", "20%", "ui_error"}};
    for (const auto& [button, label, sound] : steps) {
        EXPECT_EQ(SoundsOfClick(button), Names{sound});
        EXPECT_EQ(TextOf("SimSpeedLabel"), label);
        // The choice is only kept while building, where time stands still. The run started below
        // takes over the last one, 20%, as a scale of 0.2.
        EXPECT_EQ(engine::Time::Scale(), 0.0f);
    }
    StartRun();
    EXPECT_EQ(engine::Time::Scale(), 0.2f);
}

TEST_F(BarsTest, TheOverBudgetBarShowsTheShareOfThePresentBudget) {
    OpenValley();
    // 2345 over a budget of 10000 is 23.45%, which is rounded up to 24% for the text and the bar
    // alike. A budget of 0 has no share to work out, so any cost fills the bar and the text names
    // no number.
    const struct {
        int budget;
        float cost, fill;
        const char* text;  // null: no bar shows
    } cases[] = {{10000, 12345.0f, 0.24f, "24% over budget"},
                 {10000, 11000.0f, 0.1f, "10% over budget"},
                 {20000, 21000.0f, 0.05f, "5% over budget"},
                 {0, 500.0f, 1.0f, "Over budget"},
                 {20000, 21000.0f, 0.05f, "5% over budget"},
                 {0, 0.0f, 0.0f, nullptr},
                 {1000, 1000.4f, 0.0f, nullptr}};  // less than a dollar over the budget
    for (const auto& [budget, cost, fill, text] : cases) {
        // The budget changes along with the cost, so a share kept from an earlier budget would
        // show up as a wrong number. The case of 20000 comes twice so that the percentage has to
        // return after the text without one.
        Budget::m_CashBudget = budget;
        Budget::m_BridgeCost = cost;
        TopBar().UpdateManual();
        EXPECT_EQ(TopBar().m_OverbudgetPanel->IsActive(), text != nullptr) << cost;
        EXPECT_EQ(TopBar().m_OverbudgetForeground->m_Fill, fill) << cost;
        EXPECT_EQ(TopBar().m_CostText->m_Color, text ? GameUI::BudgetTextRed() : GameUI::BudgetTextGreen())
            << cost << " of " << budget;
        // The text is left unchecked while the bar is hidden, as nobody can read it then.
        if (!text) continue;
        EXPECT_EQ(TextOf("OverbudgetText"), text);
    }
    EXPECT_EQ(TakeSounds(), Names{"ui_overBudget"});  // sounds when the bar appears, not whenever it changes

    // The text is also right after a change while the bars are
    // hidden, and in another language with the same numbers.
    GameUI::DisableHud();
    // The budget is still 1000 from the last case, so 1050 is 5% over.
    Budget::m_BridgeCost = 1050.0f;
    TopBar().UpdateManual();
    // The language changes after the new cost has been taken in, so the next update meets the same
    // numbers. Without the forced update a text that is made anew only when its numbers change
    // would stay in the old language.
    Localize::SwitchToLanguage(Language::RUSSIAN);
    TopBar().ForceBudgetTextToUpdate();
    TopBar().UpdateManual();
    EXPECT_EQ(TopBar().m_OverbudgetText->Text(), "Перерасход 5%");
}

TEST_F(BarsTest, NoWarningFlashesWhenBuildingBegins) {
    OpenValley();
    StartRun();
    Ui().m_TopBar->OnExitSim();
    // Waiting ends as soon as the state is BUILD, so the check looks at the first moments of
    // building and not at a bar that has long settled.
    ASSERT_TRUE(RunUntil([] { return State() == GameState::BUILD; }));
    EXPECT_FALSE(TopBar().m_OverbudgetPanel->IsActive());
}

TEST_F(BarsTest, SwitchesSwapTheirButtonsAndAreRemembered) {
    OpenValley();
    // Pointers to the settings, not copies, so that each click can be checked against the
    // profile's present value.
    const std::pair<std::string, const bool*> switches[] = {
        {"Grid", &Profile::m_GridEnabled},
        {"Stress", &Profile::m_StressViewEnabled},
        {"AutoTriangulate", &Profile::m_AutoTriangulateEnabled},
        {"EdgeBisect", &Profile::m_EdgeBisectEnabled},
        {"AutoDraw", &Profile::m_AutoDrawEnabled}};
    for (const auto& [name, setting] : switches) {
        // Both values are read before the first click: the first round flips the setting and the
        // second puts it back, whatever the profile began with.
        for (const bool on : {!*setting, *setting}) {
            // A switch is a pair of buttons: the plain one turns it on and the Selected one turns
            // it off. The one just clicked gives way to its partner, so it can't be clicked again.
            const std::string button = name + (on ? "Button" : "SelectedButton");
            EXPECT_EQ(SoundsOfClick(button), Names{on ? "ui_menubar_gen_on" : "ui_menubar_gen_off"});
            EXPECT_EQ(*setting, on) << name;
            EXPECT_FALSE(CanClick(button));
            EXPECT_EQ(GameUI::m_Grid->IsActive(), Profile::m_GridEnabled);
            EXPECT_EQ(engine::CheckInterface(), Names());  // with the button's hint open
        }
    }
    // Turns the grid off without the sound that a click makes. The setting still has to be saved,
    // as the steps below show.
    TopBar().OnGridSelectedSilent();
    EXPECT_EQ(TakeSounds(), Names());
    // Changes the value in memory only, so the false after loading must come from what was saved.
    Profile::m_GridEnabled = true;
    Profile::Load();
    EXPECT_FALSE(Profile::m_GridEnabled);
}

TEST_F(BarsTest, HintsCanBeReadAndLeaveTheCostInSight) {
    OpenValley(R"("m_Budget": {"m_CashBudget": 300})");
    Click("GridSelectedButton");  // GridButton takes its place, and shows its hint
    const ToolTip& hint = *TopBar().m_GridButton->Object().Get<ToolTipTextMobile>()->m_ToolTip;
    EXPECT_TRUE(hint.IsActiveAndEnabled());
    // As when the tray of the switches is closed and opened again.
    for (const bool isShown : {false, true}) TopBar().Object().SetActive(isShown);
    EXPECT_FALSE(hint.IsActiveAndEnabled());

    // This piece costs more than the budget of 300, so the bar that warns of it is there to be
    // pointed at.
    Build({{0, 5}, {2, 5}});
    Driver::MoveTo(TopBar().m_OverbudgetBackground->GetElement().PixelRect().Center());
    Driver::RunFrames(2);
    EXPECT_EQ(TextOf("PointerToolTip"), "Max: $600");
    // Heights grow upwards, so the top of the hint has to lie below the bottom of the bar.
    EXPECT_LT(Ui().m_ToolTip->m_RectTransform->PixelRect().Max().y,
              TopBar().m_OverbudgetBackground->GetElement().PixelRect().Min().y);
}

TEST_F(BarsTest, ARestingMouseReadsWhatAControlDoesAndItsKey) {
    OpenValley();
    const ToolTip& box = *Ui().m_ToolTip;
    const std::pair<const char*, const char*> controls[] = {
        {"GridSelectedButton", "Joints snap to the grid (G)"},
        {"TrashButton", "Clear the bridge"},
        {"SimButton", "Start the run (Space)"},
        {"EraseButton", "Wipe over pieces to remove them"},
        {"WoodButton", "Wood (2 or Keypad 2)\n$120/m"},
        {"TraceButton", "Drag from a joint to draw an arc, then fill it (9 or Keypad 9)"}};
    for (const auto& [control, text] : controls) {
        EXPECT_EQ(Driver::MoveOver(control), "");
        // The hint needs the mouse to rest for half a second or so, and doesn't cover its control.
        Driver::RunSeconds(0.4);
        EXPECT_FALSE(box.IsActiveAndEnabled()) << control;
        // The first wait shows that the hint doesn't come early; this longer one leaves ample time
        // for it to open before its text and place are read.
        Driver::RunSeconds(2.0);
        EXPECT_EQ(TextOf("PointerToolTip"), text);
        const engine::Rect place = Ui().Object().FindBelow(control)->Get<engine::Element>()->PixelRect();
        EXPECT_FALSE(box.m_RectTransform->PixelRect().Overlaps(place)) << control;
    }
    // The button shows its key as well, and follows when the player changes it.
    EXPECT_EQ(TextOf("SteelButton/Key"), "3");
    // Rebound while the button is on screen, so its letter has to change without the level being
    // opened again.
    Bindings::GetBinding(BindingType::SELECT_STEEL)->SetBindingKeyCode(engine::LetterKey('K'));
    Driver::RunFrames(2);
    EXPECT_EQ(TextOf("SteelButton/Key"), "K");
    // A click closes the hint, and none comes for the control
    // that then stands under the pointer. Fingers get no hints.
    Click("GridSelectedButton");
    Driver::RunSeconds(2.0);
    EXPECT_FALSE(box.IsActiveAndEnabled());
    Click("SimButton");  // hidden as soon as the run begins
    ASSERT_TRUE(RunUntil([] { return State() == GameState::SIM; }));
    EXPECT_EQ(Driver::MoveOver("PauseSimButton"), "");
    // This wait bounds the delay from the other side: no hint after 0.4 seconds of rest, but one
    // after 0.6.
    Driver::RunSeconds(0.6);
    EXPECT_EQ(TextOf("PointerToolTip"), "Pause (P)");
    StopRun();
    Driver::UseFinger();
    Click("EraseButton");
    Driver::RunSeconds(2.0);
    EXPECT_FALSE(box.IsActiveAndEnabled());
    // With a finger in use the letter of the key is hidden as well, not just the hint.
    EXPECT_FALSE(Ui().Object().FindBelow("SteelButton")->FindBelow("Key")->IsActive());
}

// Buttons that serve both building and a run must not move when the run begins, or players would miss them.
TEST_F(BarsTest, WhatIsPressedInARunStoodThereBefore) {
    for (const engine::Vector2 screen : {engine::Vector2(1280, 720), engine::Vector2(2400, 1080)}) {
        engine::Screen::SetSize(static_cast<int>(screen.x), static_cast<int>(screen.y));
        OpenValley();
        Driver::RunFrames(3);
        // Looks the button up by name at each call, so the same function gives its place before
        // the run and during it.
        const auto place = [](std::string_view name) {
            return Ui().Object().FindBelow(name)->Get<engine::Element>()->PixelRect().Center();
        };
        const std::string_view names[] = {"StressSelectedButton", "PointOfViewButton", "SlowerButton",
                                          "FasterButton"};
        std::vector<engine::Vector2> before;
        for (const std::string_view name : names) before.push_back(place(name));
        StartRun();
        // Less than one pixel is allowed, which forgives rounding in the layout but no visible
        // shift.
        for (size_t i = 0; i < std::size(names); i++)
            EXPECT_LT(Distance(place(names[i]), before[i]), 1.0f) << names[i];
        // Back to building, so that the next screen size starts from the same state as the first.
        StopRun();
    }
}

// The letter above a car names it; the magnifier shows what the pointer builds, in a corner of the screen.
TEST_F(BarsTest, ALetterMakesWayForTheMagnifier) {
    OpenLevel("1-01");
    Profile::m_PipOptionWithMouse = PipOption::Large;
    const engine::Label& letter = *Vehicles::m_Vehicles[0]->m_SandboxItem->m_Label->m_Text;
    // The car stands at the upper left, so only a magnifier in that corner would cover its letter.
    for (const PipLocation corner : {PipLocation::TopLeft, PipLocation::BottomRight}) {
        Profile::m_PipLocation = corner;
        // Pressing on a joint starts a piece, and the magnifier shows while it is being drawn. The
        // letter may be hidden only when the magnifier is in its corner.
        PointAt({0, 5});
        Driver::Press();
        Driver::RunFrames(2);
        EXPECT_EQ(letter.IsActiveAndEnabled(), corner == PipLocation::BottomRight);
        Driver::Release();
        Driver::PressKey(engine::KeyCode::Mouse1);  // ends the drawing
        // Leaves time for the letter to come back, and lets the second corner start with the
        // letter in sight.
        Driver::RunSeconds(0.6);
        EXPECT_TRUE(letter.IsActiveAndEnabled());
    }
}

TEST_F(BarsTest, AnUnsolvedLevelIsSkippedOnlyAfterAsking) {
    OpenLevel("1-01");
    // Both names are read before anything moves, since the current layout changes during the test.
    const std::string first = Campaign::GetCurrentLayoutFilename(), next = Campaign::GetNextLayoutFilename();
    Build({{0, 5}, {2, 5}});
    // Exactly one piece, so that the counts of 0 and 1 further down tell whether this level's own
    // bridge is loaded.
    ASSERT_EQ(BridgeEdges::GetNumActiveEdges(), 1);
    // The call only raises the question. The layout may change no sooner than the click on OK.
    TopBar().OnNextLevel();
    EXPECT_EQ(Campaign::GetCurrentLayoutFilename(), first);
    Click("PopUpMessage/OkButton");
    EXPECT_EQ(Campaign::GetCurrentLayoutFilename(), next);
    EXPECT_EQ(BridgeEdges::GetNumActiveEdges(), 0);
    // Going back needs no answer: nothing is clicked here before the first level is current again.
    TopBar().OnPrevLevel();
    EXPECT_EQ(Campaign::GetCurrentLayoutFilename(), first);
    EXPECT_EQ(BridgeEdges::GetNumActiveEdges(), 1) << "the bridge was saved on the way out";
}

TEST_F(BarsTest, TheViewsCanOpenUnderThePointerAndLingerHalfASecond) {
    OpenValley();
    // Lets that many tenths of a second pass, and updates the panel of views after each.
    const auto showsAfter = [](int tenthsOfASecond) {
        for (int i = 0; i < tenthsOfASecond; i++) {
            Driver::RunFrames(1, 0.1);
            TopBar().UpdatePointOfViewPanel();
        }
        return IsShown(*Ui().m_PointOfView);
    };
    // The panel opens when the pointer rests on its button, and closes half a second after the pointer has
    // left.
    Driver::MoveTo(TopBar().m_PointOfViewButton->GetElement().PixelRect().Center());
    EXPECT_TRUE(showsAfter(8));
    PointAt({4, 5});
    // After 0.4 seconds the panel is still there; two more tenths make 0.6, which is past the half
    // second.
    EXPECT_TRUE(showsAfter(4));
    EXPECT_FALSE(showsAfter(2));
}

TEST_F(BarsTest, TheViewsMakeRoomForWhateverIsPressedBesideThem) {
    // Set before the valley opens, so that the bars are those of a phone from the beginning.
    engine::Device::SetPhone(true);
    Driver::UseFinger();
    OpenValley();
    GoTo(GameState::SANDBOX);
    // On a phone the button for the views is reached through the tray that this opens.
    Click("MoreButton");
    Click("PointOfViewButton");
    Driver::RunFrames();
    const engine::Rect tray = Ui().m_PointOfView->Object().Get<engine::Element>()->PixelRect();
    // The panel may not stick out over the left edge of the screen.
    EXPECT_GE(tray.x, 0.0f);
    EXPECT_FALSE(CanClick("OverflowMenu/TrashButton"))
        << "the views have to close the tray, which hangs in the same place";
    // Opening another panel has to close the views by itself; nothing here closes them first.
    Click("SandboxResourcesButton");
    EXPECT_FALSE(IsShown(*Ui().m_PointOfView));
    EXPECT_TRUE(IsShown(*Ui().m_SandboxResources));
}

TEST_F(BarsTest, WhatCannotBeDoneIsRefused) {
    OpenValley();
    // The valley has no bridge yet, so there is nothing to ask about: the button makes its sound,
    // but no question pops up.
    EXPECT_EQ(SoundsOfClick("TrashButton"), Names{"ui_clear"});
    EXPECT_FALSE(PopUpMessage::IsActive());
    // Nothing has been built or run, so there is no step to undo or redo and no replay to view.
    // Each of the three calls answers with one error sound.
    TopBar().OnUndo();
    TopBar().OnRedo();
    TopBar().OnViewReplay();
    EXPECT_EQ(TakeSounds(), Names(3, "ui_error"));

    // Without enough of a bridge the warning comes instead of the panel, not on top of it.
    TopBar().OnSandboxWorkshop();
    EXPECT_EQ(TextOf("PopUpWarning/Message"), Localize::Get("WARN_WORKSHOP_MIN_BRIDGE"));
    EXPECT_FALSE(IsShown(*Ui().m_WorkshopSubmit));

    // Drops what the warning may have played, so the empty list at the end speaks for the calls
    // made during the run alone.
    TakeSounds();
    // During a run these buttons do nothing at all, and so make no sound.
    GameStateManager::SwitchToState(GameState::SIM);
    TopBar().OnClear();
    TopBar().OnMenu();
    Ui().m_TraceTool->OnFill();
    EXPECT_EQ(TakeSounds(), Names());
}

TEST_F(BarsTest, TheEditorOpensOneDropDownAtATime) {
    OpenValley();
    Click("EditButton");
    // Both conditions are needed: the state can already be SANDBOX while the camera is still on
    // its way.
    ASSERT_TRUE(RunUntil([] { return State() == GameState::SANDBOX && !CameraInterpolate::IsActive(); }));
    Driver::RunFrames();
    EXPECT_EQ(engine::CheckInterface(), Names());
    Click("SandboxSettingsButton");
    Click("SandboxResourcesButton");
    EXPECT_FALSE(IsShown(*Ui().m_SandboxSettings));
    EXPECT_TRUE(IsShown(*Ui().m_SandboxResources));
    // The icon's color tells which drop-down is open, so it has to go back to white when another
    // one takes over.
    EXPECT_EQ(TopBar().m_SandboxSettingsImage->m_Color, engine::Color::White());
    EXPECT_EQ(TopBar().m_SandboxResourcesImage->m_Color, GameUI::YellowHighlight());
    Driver::RunSeconds(0.5);  // so that the next click doesn't make a double click
    // A click on the button of an open drop-down closes it, hence the sound for switching off.
    EXPECT_EQ(SoundsOfClick("SandboxResourcesButton"), Names{"ui_menubar_gen_off"});

    // The mode changes while the editor is open, and the bar has to follow within a frame.
    GameManager::SetGameMode(GameMode::WORKSHOP);
    Driver::RunFrames();
    EXPECT_FALSE(CanClick("BuildButton"));
}

TEST_F(BarsTest, TheTopBarChangesInOneGo) {
    // Name, left edge, width and size of the letters of each element in the bar.
    using Look = std::vector<std::tuple<std::string, int, int, int>>;
    // Takes a picture of the bar in numbers. Places are rounded to whole pixels, so that a drift
    // too small to see doesn't count as a change, and elements without a label get 0 as their text
    // size.
    const auto lookOfBar = [] {
        Look look;
        for (const engine::Element* element : TopBar().Object().GetAllBelow<engine::Element>()) {
            const engine::Rect place = element->PixelRect();
            const auto* label = element->Object().Get<engine::Label>();
            look.emplace_back(element->Object().name, engine::RoundToInt(place.x),
                              engine::RoundToInt(place.width),
                              label ? engine::RoundToInt(label->ShownTextSize()) : 0);
        }
        return look;
    };
    OpenValley();
    // Lets the bar settle after opening, or its first movements would be counted as changes.
    Driver::RunFrames(10);
    using enum GameState;
    // The bar may change once for each mode: a second change in the frames after it would be seen as flicker.
    for (const GameState next : {SANDBOX, SIM, SANDBOX, BUILD, SANDBOX, BUILD}) {
        // The look before the switch is the first entry, so one change leaves exactly two. A
        // flicker would add a third, and a bar that didn't react would leave one.
        std::vector<Look> looks{lookOfBar()};
        GameStateManager::SwitchToState(next);
        for (int frame = 0; frame < 120; frame++) {
            Driver::RunFrames();
            // Compared with the latest look only, so a bar that jumps away and back counts as two
            // more changes.
            if (Look look = lookOfBar(); look != looks.back()) looks.push_back(std::move(look));
        }
        EXPECT_EQ(State(), next);
        EXPECT_EQ(looks.size(), 2u) << static_cast<int>(next) << testing::PrintToString(looks);
    }
}

TEST_F(BarsTest, ToolsReplaceEachOtherAndLetTheMaterialRest) {
    OpenValley();
    const Panel_BottomBar& bar = *Ui().m_BottomBar;
    Click("SelectButton");
    Click("MoveButton");
    EXPECT_EQ(GameToolMode::GetMode(), GameToolModeType::MOVE);
    EXPECT_EQ(bar.m_SelectIcon->m_Color, engine::Color::White());
    EXPECT_EQ(bar.m_MoveIcon->m_Color, GameUI::YellowHighlight());
    EXPECT_EQ(TextOf("BottomBar/Hint"), Localize::Get("TOOLTIP_MOVE_MODE_SELECTED"));
    // While a tool is in use the material is dimmed and loses its mark, though it stays chosen for
    // later.
    EXPECT_TRUE(Materials().m_RoadButton->IsDucked());
    EXPECT_FALSE(Materials().m_RoadButton->m_SelectedMark->IsActive()) << "only the tool has a frame now";
    EXPECT_GT(bar.m_MoveButton->Object().Get<engine::Image>()->m_FrameWidth, 0.0f);
    // A second click on the active tool puts it away and returns to building.
    Click("MoveButton");
    EXPECT_EQ(GameToolMode::GetMode(), GameToolModeType::BUILD);

    // The road is chosen and building is on, so this click changes nothing and stays silent. After
    // a tool the same click returns to building, and then it has a sound.
    EXPECT_EQ(SoundsOfClick("RoadButton"), Names());
    for (const char* tool : {"EraseButton", "TraceButton"}) {
        Click(tool);
        EXPECT_EQ(SoundsOfClick("RoadButton"), Names{"ui_build_road_select"});
        EXPECT_EQ(GameToolMode::GetMode(), GameToolModeType::BUILD);
        EXPECT_FALSE(BridgeTrace::IsTracingActive());
        EXPECT_FALSE(Materials().m_RoadButton->IsDucked());
    }
}

TEST_F(BarsTest, AThumbOnTheEdgeOfABarPressesTheButtonBesideIt) {
    OpenValley();
    const engine::Rect place = Ui().m_BottomBar->m_MoveButton->GetElement().PixelRect();
    // Down and up are reported in frames of their own, so that the bar sees a touch begin and end.
    for (const bool isDown : {true, false}) {
        // Five pixels below the button.
        engine::Input::ReportTouch(1, {place.Center().x, place.y - 5.0f}, isDown);
        Driver::RunFrames();
    }
    EXPECT_EQ(GameToolMode::GetMode(), GameToolModeType::MOVE);
}

TEST_F(BarsTest, MaterialsShowWhatTheLevelOffers) {
    // Each limit looks different. Rope isn't allowed, so its button can't be clicked. Steel at 0
    // stays in the bar, but faint, and answers with the error. Road shows how many pieces are
    // left, and wood, which isn't mentioned, shows no number.
    const char* budget = R"("m_Budget": {"m_RoadBudget": 5, "m_SteelBudget": 0, "m_AllowRope": false})";
    OpenValley(budget);
    EXPECT_FALSE(CanClick("RopeButton"));
    EXPECT_EQ(Materials().m_SteelButton->m_Image->m_Color.a, 0.1f);
    EXPECT_EQ(SoundsOfClick("SteelButton"), Names{"ui_error"});
    EXPECT_FALSE(IsShown(*Materials().m_SteelMaterialLimit));
    EXPECT_FALSE(IsShown(*Materials().m_WoodMaterialLimit));
    EXPECT_EQ(TextOf("RoadMaterialLimit"), "5");

    Click("ReinforcedRoadButton");
    Build({{0, 5}, {2, 5}});
    // New edges go to the end of the list, so the last one is the piece just built.
    EXPECT_EQ(BridgeEdges::m_Edges.back()->GetMaterialType(), REINFORCED_ROAD);
    // The chosen one of the two road buttons is larger, and
    // the group shifts (by -7.3 units) to make room for it.
    EXPECT_EQ(Materials().m_RoadGroupRectTransform->Position().x, -7.3f);
    EXPECT_EQ(Materials().m_RoadButton->GetTransform().LocalScale().x, 0.6f);
    EXPECT_EQ(Materials().m_ReinforcedRoadButton->GetTransform().LocalScale().x, 1.0f);
    // Measures the Face inside the button, because the buttons themselves are scaled: at 0.6 and
    // at 1.0 the faces still have to be as high as that of wood.
    const auto height = [](const TwoStateButton& button) {
        return button.Object().FindChild("Face")->Get<engine::Element>()->PixelRect().height;
    };
    for (const TwoStateButton* road : {Materials().m_RoadButton, Materials().m_ReinforcedRoadButton})
        EXPECT_NEAR(height(*road), height(*Materials().m_WoodButton), 0.01f);
    EXPECT_EQ(TextOf("ReinforcedRoadMaterialLimit"), "4");  // both kinds of road share the limit of 5
    EXPECT_FALSE(IsShown(*Materials().m_RoadMaterialLimit));
    EXPECT_FALSE(Materials().m_RoadButton->IsOn());
    // Both roads share a key. It stands on the one that it would choose.
    const auto hasKey = [](const TwoStateButton& button) {
        return button.Object().FindChild("Face")->FindChild("Key")->IsActive();
    };
    // Reinforced road is chosen at first, so the key stands on plain road. Pressing it chooses
    // that one and moves the key to the other, which the second round checks.
    for (const BridgeMaterialType next : {ROAD, REINFORCED_ROAD}) {
        EXPECT_EQ(hasKey(*Materials().m_RoadButton), next == ROAD);
        EXPECT_EQ(hasKey(*Materials().m_ReinforcedRoadButton), next == REINFORCED_ROAD);
        Driver::PressKey(static_cast<engine::KeyCode>('1'));
        EXPECT_EQ(Bridge::m_BuildMaterialType, next);
    }

    // Takes away the very material that is chosen. The choice has to fall back to plain road, or
    // the player would go on building with something that the level forbids.
    Budget::m_AllowReinforcedRoad = false;
    Driver::RunFrames();
    EXPECT_EQ(Bridge::m_BuildMaterialType, ROAD);
    Click("WoodButton");
    // Opening the level again resets the choice, so the wood from before may not carry over.
    OpenValley(budget);
    EXPECT_EQ(Bridge::m_BuildMaterialType, ROAD);
    EXPECT_FALSE(Materials().m_WoodButton->IsOn());

    EXPECT_EQ(Materials().m_WoodButton->Object().Get<ToolTipText>()->GetText(),
              "Wood (2 or Keypad 2)\n$120/m");
    // The panel has no button for this material, and the call has to survive that with one line in
    // the log.
    Materials().OnMaterial(BUNGINE_ROPE);
    EXPECT_EQ(TakeLogged("Unexpected materialType in PanelMaterials.GetMaterialButton: BUNGINE_ROPE"), 1);
}

TEST_F(BarsTest, ASelectionIsCopiedTurnedAndDeleted) {
    OpenValley();
    Build({{0, 5}, {2, 5}, {4, 5}});
    BridgeSelectionSet::AddJoint(BridgeJoints::GetJointAtPoint({2, 5}));
    Driver::RunFrames(2);
    // A joint alone can't be copied; it takes a piece.
    EXPECT_FALSE(Ui().m_Selection->m_Copy->IsInteractable());
    BridgeSelectionSet::AddEdge(BridgeEdges::m_Edges.back());
    Driver::RunFrames();
    // One piece of two meters. The whole bridge has two of them and costs $800, which the last
    // lines of this test rely on.
    EXPECT_EQ(TextOf("Selection/Cost"), "$400");

    Click("Selection/Copy");
    EXPECT_TRUE(Shows("Drag it into place, then press “Paste”"));
    EXPECT_EQ(TextOf("RotationText"), "");
    const auto* arc = Ui().m_BottomBar->m_TraceButton->Object().Get<engine::CanvasGroup>();
    EXPECT_LT(arc->m_Alpha, 1.0f);
    // No arc can be started while a copy waits to be placed: the button is faded and answers with
    // the error.
    EXPECT_EQ(SoundsOfClick("TraceButton"), Names{"ui_error"});
    Click("RotateRight");
    // Turning right counts as negative, one degree a click.
    EXPECT_EQ(TextOf("RotationText"), "-1º");
    // Added to the present angle: -1 + 181 = 180.
    ClipboardManager::Rotate(181.0f);
    Driver::RunFrames();
    EXPECT_EQ(TextOf("RotationText"), "180º");
    Click("Clipboard/Close");
    EXPECT_EQ(arc->m_Alpha, 1.0f);
    EXPECT_FALSE(IsShown(*Ui().m_Clipboard));
    EXPECT_FALSE(Shows("Drag it into place, then press “Paste”"));

    BridgeSelectionSet::AddEdge(BridgeEdges::m_Edges.back());
    Driver::RunFrames();
    Click("Selection/Delete");
    // One of the two pieces is gone, so 800 - 400 = 400 remains until the undo brings it back.
    EXPECT_EQ(TextOf("CostText"), "$400");
    Click("UndoButton");
    EXPECT_EQ(TextOf("CostText"), "$800");
}

TEST_F(BarsTest, ATracedLineIsFilledWithPiecesOfTheChosenLength) {
    OpenValley();
    Click("TraceButton");
    EXPECT_TRUE(Shows("Drag from a joint to draw an arc, then fill it"));
    // Nothing has been drawn yet, so there is no line to fill.
    EXPECT_FALSE(Ui().m_TraceTool->m_Fill->IsInteractable());
    Click("Shape");
    EXPECT_EQ(Profile::m_ArcShape, ArcShape::FLAT);
    Drag({0, 5}, {6, 5});
    // The length before the slider has been touched; the press below changes it to 1.5.
    EXPECT_EQ(Ui().m_TraceTool->GetFillSegmentLength(), 2.0f);
    Click("TangentsLocked");
    EXPECT_EQ(Ui().m_TraceTool->m_TangentsLockedText->Text(), "Free");

    ASSERT_EQ(Driver::MoveOver("FillSlider"), "");
    Driver::Press();
    EXPECT_TRUE(Ui().m_TraceTool->IsFillSliderScrolling());
    // A drag on the slider may not move the camera as well, so panning is barred for as long as
    // the slider is held.
    EXPECT_FALSE(GameStateCommonInput::AllowedToPanCamera(false));
    EXPECT_EQ(TextOf("FillSliderPreview"), "1.5 m");
    EXPECT_EQ(engine::CheckInterface(), Names());
    Driver::Release();
    EXPECT_FALSE(Ui().m_TraceTool->IsFillSliderScrolling());

    // The length stays after the slider has been let go.
    EXPECT_EQ(Ui().m_TraceTool->GetFillSegmentLength(), 1.5f);
    Click("FillButton");
    TakeSounds();
    // The line has just been filled, so a second call right after it is refused.
    Ui().m_TraceTool->OnFill();
    EXPECT_EQ(TakeSounds(), Names{"ui_error"});
    Driver::RunSeconds(1.0);
    // 6 meters at 1.5 meters a piece make 4 pieces, so the refused call has added none.
    EXPECT_EQ(BridgeEdges::GetNumActiveEdges(), 4);

    BridgeSelectionSet::AddEdge(BridgeEdges::m_Edges.back());
    Driver::RunFrames();
    Click("Selection/Copy");
    EXPECT_FALSE(CanClick("FillButton")) << "the copy's buttons need the place of the arc's";
    Click("Clipboard/Close");
    EXPECT_TRUE(CanClick("FillButton"));
}

TEST_F(BarsTest, ViewsAreChosenAndStressIsShownDuringARun) {
    OpenValley();
    // Open and closed again, before the screen changes.
    for (int i = 0; i < 2; i++) Click("PointOfViewButton");
    // A squarer screen than before. The panel was already placed for the old size, and has to find
    // its place under the top bar anew.
    engine::Screen::SetSize(1024, 768);
    Click("PointOfViewButton");
    const auto edge = [](const engine::Component& panel) {
        return panel.Object().Get<engine::Element>()->PixelRect();
    };
    EXPECT_NEAR(edge(*Ui().m_PointOfView).Max().y, edge(TopBar()).Min().y, 10.0f);
    // The view from the right can't be chosen while building; it joins in once a run has begun, as
    // the cycle below shows.
    EXPECT_FALSE(Ui().m_PointOfView->m_RightView->IsInteractable());
    // A frame around the button marks the chosen view.
    const auto isPressed = [] {
        return Ui().m_PointOfView->m_CenterView->Object().Get<engine::Image>()->m_FrameWidth > 0.0f;
    };
    // Once the player has moved the camera, no view counts as chosen.
    Cameras::MainTransform().SetPosition(Cameras::MainTransform().Position() + engine::Vector3(60.0f, 0.0f));
    Driver::RunFrames();
    EXPECT_FALSE(isPressed());
    Click("PointOfView/CenterView");
    EXPECT_FALSE(IsShown(*Ui().m_PointOfView));
    // The camera is already in place, with no flight under way, when the panel has closed.
    EXPECT_FALSE(CameraInterpolate::IsActive());
    Click("PointOfViewButton");
    EXPECT_TRUE(isPressed());
    Click("PointOfViewButton");

    StartRun();
    TopBar().OnPauseSim();
    Click("TopBar/CenterView");
    // The click before this put the view at the center, so three steps go right, left and back to
    // the center, which is the full circle.
    for (const auto view :
         {PointOfViewType::SIM_RIGHT, PointOfViewType::SIM_LEFT, PointOfViewType::SIM_CENTER}) {
        Ui().m_PointOfView->OnCycleView();
        EXPECT_EQ(Profile::m_PointOfViewType, view);
    }

    // The average of 0.4 and 0.6 is 0.5: the label shows it as 50% and the bar is half full.
    StressSamples::m_StressSamples = {0.4f, 0.6f};
    Driver::RunFrames();
    EXPECT_EQ(TextOf("StressLabel"), "50%");
    EXPECT_EQ(Ui().m_LiveStress->m_StressFill->m_Fill, 0.5f);
    // The color for half of the stress that breaks a piece.
    EXPECT_EQ(Utils::ColorToHex(Ui().m_LiveStress->m_StressFill->m_Color), "<#ACB236>");
    EXPECT_FALSE(Shows("Can't break"));
}

TEST_F(BarsTest, ABridgeThatCannotBreakSaysSoInThePlayersColors) {
    OpenLevelWithBridge("6-06");
    StartRun();
    EXPECT_TRUE(Shows("Can't break"));
    // The color is compared at full stress, so the run goes on until the average has reached
    // exactly 1.
    ASSERT_TRUE(RunUntil([] { return StressSamples::ComputeAverage() == 1.0f; }));
    EXPECT_EQ(Ui().m_LiveStress->m_StressFill->m_Color, Utils::GetStressColor(1.0f));
    for (const bool isColorBlind : {false, true}) {
        Profile::m_ColorBlindModeOn = isColorBlind;
        // Edges have to be drawn after the mode has changed, or the list read next would still
        // hold the old values.
        engine::TakeScreenshot();
        const auto drawn = DrawnEdges();
        EXPECT_FALSE(drawn.empty());
        // The mode travels within the stress value of each drawn edge: above 2 when it is on, and
        // not above 2 when it is off. An empty list would pass this loop without a check, hence
        // the line before it.
        for (const auto& edge : drawn) EXPECT_EQ(edge.stress > 2.0f, isColorBlind) << edge.stress;
    }
}

// Each button has to be 7 mm wide and high for a fingertip,
// and the valley keeps three quarters of the height.
TEST_F(BarsTest, OnAPhoneAFingerFindsEveryButtonOfTheBars) {
    Driver::UseFinger();
    engine::Device::SetPhone(true);
    for (const auto& [width, height] : {std::pair(1334, 750), {2400, 1080}, {1280, 720}, {1024, 768}}) {
        SCOPED_TRACE(width);
        // Set before the level is opened, so the bars are laid out for this screen from the
        // beginning.
        engine::Screen::SetSize(width, height);
        ExpectRoomForFingers();
    }
}

// Goes through the states in which the bars look different, from building and running to editing,
// and repeats the same checks in each. The caller has to have set the phone, the finger and the
// screen size.
void BarsTest::ExpectRoomForFingers() {
    const auto expectRoom = [](const char* state) {
        SCOPED_TRACE(state);
        BridgeCheat::m_Cheated = true;  // the mark of a run that doesn't count takes room, too
        // Words differ in length and script, so a bar that fits in one language can overflow in
        // another. The budget's text has to be told to follow, and a few frames let the layout
        // settle.
        for (const char* language : {"en", "de", "es", "ru", "ja"}) {
            engine::Texts::SetLanguage(language);
            TopBar().ForceBudgetTextToUpdate();
            Driver::RunFrames(3);
            EXPECT_EQ(engine::CheckFingertips(), Names()) << language;
            EXPECT_EQ(engine::CheckInterface(), Names()) << language;
        }
    };
    OpenLevel("1-04");
    const auto height = [](const engine::Component& bar) {
        return bar.Object().Get<engine::Element>()->PixelRect().height;
    };
    // Measured before a run or the editor changes the bars.
    EXPECT_LE(height(TopBar()) + height(*Ui().m_BottomBar), 0.25f * engine::Screen::Size().y);
    expectRoom("building");
    StartRun();
    expectRoom("running");
    // The run has to end before another level is opened.
    StopRun();
    OpenValley();
    expectRoom("building in an own level");
    GoTo(GameState::SANDBOX);
    expectRoom("editing");
    EXPECT_EQ(Driver::Tap("EventEditor/CollapseButton"), "");
    // Lets the editor of events finish folding, so that the check sees where its buttons come to
    // rest.
    Driver::RunSeconds(0.5);
    expectRoom("ordering the events");
}
