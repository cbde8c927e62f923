#include "ui/GameUI.h"

#include "engine/core/Log.h"
#include "engine/platform/Screen.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Element.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/DropDown.h"
#include "game/input/GameStateCommonInput.h"
#include "progress/Profile.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "tests/AllocationCount.h"
#include "tests/game/Game.h"
#include "ui/Window.h"
#include "ui/build/Panel_Recenter.h"
#include "ui/build/bars/Panel_BottomBar.h"
#include "ui/build/bars/Panel_LiveStress.h"
#include "ui/build/bars/Panel_PointOfView.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "ui/build/tooltips/ToolTip.h"
#include "ui/build/tooltips/ToolTipTextMobile.h"
#include "ui/menus/ActivePanels.h"
#include "ui/popups/PopUpWarning.h"
#include "view/Cameras.h"
#include "view/ScreenMessage.h"

using namespace engine;

// GameUI, the hub of the interface: what it does for the rest of the game, seen in a level of the campaign.
class Interface : public Game {
  protected:
    void SetUp() override {
        Game::SetUp();
        OpenLevelWithBridge("1-01");
    }
    static GameUI& Ui() { return *GameUI::m_Instance; }
};

TEST_F(Interface, AWindowTellsTheGameWhatItMayDoMeanwhile) {
    using Common = GameStateCommonInput;
    using enum WindowBlocksKeys;
    // What a window claims for itself, and whether the game then ignores its own keys: with this window in
    // front, and with another one over it.
    const struct {
        WindowBlocksKeys keys;
        bool holdsCamera, closesWithMode, keysRest, keysRestUnderAnother;
    } cases[] = {{OnTop, true, true, true, false},
                 {Always, true, false, true, true},
                 {Never, false, true, false, false}};
    EXPECT_TRUE(Common::AllowedToPanCamera(false) && Common::AllowedToZoomCamera());
    for (const auto& [keys, holdsCamera, closesWithMode, keysRest, keysRestUnderAnother] : cases) {
        SCOPED_TRACE(static_cast<int>(keys));
        SceneObject& object = SceneObject::Make("New", &Ui().Object());
        Window& window = object.Add<Window>();
        window.m_BlocksKeys = keys;
        window.m_LocksCamera = holdsCamera;
        window.m_ClosesOnStateChange = closesWithMode;
        EXPECT_EQ(Common::IgnoreKeyboardInput(), keysRest);
        EXPECT_EQ(Common::AllowedToPanCamera(false), !holdsCamera);
        EXPECT_EQ(Common::AllowedToZoomCamera(), !holdsCamera);
        SceneObject& another = SceneObject::Make("Another");
        ActivePanels::Add(another);
        EXPECT_EQ(Common::IgnoreKeyboardInput(), keysRestUnderAnother);
        ActivePanels::Remove(another);

        GameUI::ClosePanelsWhenSwitchingModes();
        EXPECT_EQ(window.IsActiveAndEnabled(), !closesWithMode);
        object.DestroyNow();
        EXPECT_TRUE(ActivePanels::None());
    }
}

TEST_F(Interface, SnapsOnlyWhileTheGridShows) {
    Ui().m_GridSpacing = 0.5f;
    GameUI::m_Grid->SetActive(true);
    // All these points lie exactly between two grid lines. Then the even one wins.
    EXPECT_EQ(GameUI::SnapPosToGrid({0.25f, 0.75f, 3.0f}), Vector3(0.0f, 1.0f, 3.0f));
    EXPECT_EQ(GameUI::SnapPosToGrid({1.25f, -0.75f, 0.0f}), Vector3(1.0f, -1.0f, 0.0f));
    GameUI::m_Grid->SetActive(false);
    EXPECT_EQ(GameUI::SnapPosToGrid({0.25f, 0.75f, 3.0f}), Vector3(0.25f, 0.75f, 3.0f));
}

TEST_F(Interface, KnowsWhatThePointerIsAndWhatItIsOver) {
    GameUI::SetPointerMode(PointerMode::MOVE);
    SetLogPrinted(false);
    GameUI::SetPointerMode(PointerMode::INVALID);
    EXPECT_EQ(TakeLogged("Unsupported pointer mode INVALID"), 1);
    EXPECT_EQ(GameUI::GetPointerMode(), PointerMode::MOVE);

    ASSERT_EQ(Driver::MoveOver("TopBar/SimButton"), "");
    EXPECT_TRUE(GameUI::PointerOver(Panel_TopBar::StaticType()));
    EXPECT_FALSE(GameUI::PointerOver(Panel_BottomBar::StaticType()));
    EXPECT_TRUE(GameUI::PointerOver(GameUI::StaticType()));
    EXPECT_FALSE(GameUI::PointerOverStrict(GameUI::StaticType()));
    EXPECT_TRUE(GameUI::PointerOverStrict(Control::StaticType()));
    EXPECT_TRUE(GameUI::IsPointerOverGameObject());

    // Both functions run in every frame, and so must not allocate memory.
    const size_t before = AllocationCount();
    GameUI::PointerOver(Panel_TopBar::StaticType());
    GameUI::IsPointerOverGameObject();
    EXPECT_EQ(AllocationCount(), before);
}

TEST_F(Interface, TheHudComesBackAsTheStateWantsIt) {
    // The bars above and below, and the display of stress, which shows only during a run.
    const auto shown = [] {
        return std::array{Ui().m_TopBar->IsActiveAndEnabled(), Ui().m_BottomBar->IsActiveAndEnabled(),
                          Ui().m_LiveStress->IsActiveAndEnabled()};
    };
    GameUI::ToggleHud();
    EXPECT_EQ(shown(), (std::array{false, false, false}));
    GameUI::ToggleHud();
    EXPECT_EQ(shown(), (std::array{true, true, false}));
    GameUI::ToggleHud();
    StartRun();
    EXPECT_FALSE(GameUI::HudIsActive());
    GameUI::ToggleHud();
    EXPECT_EQ(shown(), (std::array{true, false, true}));

    ASSERT_EQ(Driver::Click("PointOfViewButton"), "");
    GameUI::ToggleHud();
    EXPECT_FALSE(Ui().m_PointOfView->IsActiveAndEnabled());
}

TEST_F(Interface, SmallServicesForPanels) {
    // The screen stays dark until each panel that dimmed it has released it.
    // One release too many does no harm.
    GameUI::UnDuckScreenForPanel();
    GameUI::DuckScreenForPanel();
    GameUI::DuckScreenForPanel();
    GameUI::UnDuckScreenForPanel();
    EXPECT_TRUE(Ui().m_ScreenDuck->IsActive());
    GameUI::UnDuckScreenForPanel();
    EXPECT_FALSE(Ui().m_ScreenDuck->IsActive());

    Ui().m_YellowTextColor = {1.0f, 0.8f, 0.0f, 0.5f};
    EXPECT_EQ(GameUI::MarkupForYellow("abc"), "<#FFCC00>abc</color>");

    DropDown& list = SceneObject::Make("List").Add<DropDown>();
    list.AddOptions({"", "twice", "twice"});
    Ui().SetDropdownSelection(list, "twice");
    Ui().SetDropdownSelection(list, "");  // an empty text chooses nothing
    EXPECT_EQ(list.Value(), 2);
}

TEST_F(Interface, APressedVehicleTellsOfItself) {
    const Vehicle& vehicle = *Vehicles::m_Vehicles.at(0);
    // Hovering shows nothing; the vehicle has to be pressed. The text stays for 1.5 s after the release.
    PointAt(vehicle.ComputeBounds().center.XY());
    Driver::RunSeconds(0.5);
    EXPECT_FALSE(Ui().m_ToolTip->IsActiveAndEnabled());
    Driver::Press();
    Driver::RunSeconds(2.0);
    EXPECT_EQ(Driver::TextOf("PointerToolTip"), vehicle.GetTooltipText());
    EXPECT_EQ(GameUI::m_VehicleWithActiveTooltip, &vehicle);
    Driver::Release();
    Driver::RunSeconds(1.6);
    EXPECT_FALSE(Ui().m_ToolTip->IsActiveAndEnabled());
}

TEST_F(Interface, ATooltipAtTheTopTakesThePlaceOfTheMessage) {
    GameUI::ShowMessage(ScreenMessageLocation::TOP_CENTER, "Too many pieces", 3.0f);
    Driver::RunFrames();
    const ScreenMessage& slot = *Ui().m_TopBar->m_MessageTopCenter;
    ASSERT_TRUE(slot.IsActiveAndEnabled());
    const float top = slot.Object().Get<Element>()->Corners()[1].y;
    GameUI::ToolTipEnableTopCenter("Extends");
    EXPECT_FALSE(slot.IsActiveAndEnabled());
    const auto box = Ui().m_ToolTip->m_RectTransform->Corners();
    EXPECT_NEAR((box[1].x + box[2].x) / 2.0f, Screen::Size().x / 2.0f, 0.01f);
    EXPECT_NEAR(box[1].y, top, 0.01f);
}

TEST_F(Interface, OneButtonAtATimeSaysWhatItDoes) {
    ToolTipTextMobile& above = *Ui().m_TopBar->Object().GetBelow<ToolTipTextMobile>();
    ToolTipTextMobile& below = *Ui().m_BottomBar->Object().GetBelow<ToolTipTextMobile>();
    above.ShowTooltip("One");
    Driver::RunSeconds(1.0);
    below.ShowTooltip("Two");
    EXPECT_FALSE(above.m_ToolTip->IsActiveAndEnabled());
    Driver::RunSeconds(1.0);
    // Shown again, the text stays for another 1.5 s.
    below.ShowTooltip("Two");
    Driver::RunSeconds(1.4);
    EXPECT_TRUE(below.m_ToolTip->IsActiveAndEnabled());
    Driver::RunSeconds(0.2);
    EXPECT_FALSE(below.m_ToolTip->IsActiveAndEnabled());
}

TEST_F(Interface, WhoLosesSightOfTheLevelIsOfferedTheWayBack) {
    // 90 m higher, nothing of the level is in view.
    const auto wanderOff = [] {
        Cameras::MainTransform().SetPosition(Cameras::MainTransform().Position() +
                                             Vector3(0.0f, 90.0f, 0.0f));
    };
    const auto showsAfter = [](double seconds) {
        Driver::RunSeconds(seconds);
        return Ui().m_Recenter->IsActiveAndEnabled();
    };
    // The button appears after 1 s without the level in sight, in the editor after 5 s.
    // A window restarts the wait.
    EXPECT_FALSE(showsAfter(1.5));
    wanderOff();
    EXPECT_FALSE(showsAfter(0.9));
    EXPECT_TRUE(showsAfter(0.2));
    PopUpWarning::Display("In the way");
    EXPECT_FALSE(showsAfter(0.1));
    Driver::PressKey(KeyCode::Escape);
    EXPECT_FALSE(showsAfter(0.9));
    EXPECT_TRUE(showsAfter(0.2));
    EXPECT_EQ(Driver::Click("RecenterButton"), "");
    EXPECT_FALSE(showsAfter(1.5));

    StartRun();
    wanderOff();
    EXPECT_TRUE(showsAfter(1.1));
    Profile::m_PointOfViewType = PointOfViewType::SIM_CENTER;
    EXPECT_EQ(Driver::Click("RecenterButton"), "");
    EXPECT_EQ(Profile::m_PointOfViewType, PointOfViewType::SIM_LEFT);

    OpenLevel("FirstBridge");
    GoTo(GameState::SANDBOX);
    wanderOff();
    EXPECT_FALSE(showsAfter(4.9));
    EXPECT_TRUE(showsAfter(0.2));
}
