/*
 * Plays the game as a player on a phone would and checks that the interface stays readable,
 * reachable and uncovered. Each test starts from a fresh boot with the phone flag and screen size
 * already set, opens a level or tutorial, then acts through checked taps, raw touches or the
 * driver's finger. Positions in the valley are projected to screen pixels, with y counting
 * upwards, so that they can be compared with the rectangles of panels. The game's state is shared
 * and static, so the order of steps matters, and frames or seconds have to run between an action
 * and the check of its effect.
 */
#include <cmath>
#include <set>

#include "bridge/Bridge.h"
#include "bridge/Budget.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/tools/selectors/BridgeJointSelectors.h"
#include "bridge/tools/trace/ArcTracer.h"
#include "bridge/tools/trace/BridgeTrace.h"
#include "engine/core/Files.h"
#include "engine/platform/Device.h"
#include "engine/platform/Input.h"
#include "engine/platform/Screen.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/text/Texts.h"
#include "engine/ui/Element.h"
#include "engine/ui/Image.h"
#include "engine/ui/InterfaceCheck.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/ScreenKeyboard.h"
#include "foundation/Localize.h"
#include "foundation/scene/TweenPosition.h"
#include "level/SandboxItem.h"
#include "level/SandboxItemLabel.h"
#include "level/SandboxItems.h"
#include "level/editor/SandboxSelectionSet.h"
#include "progress/Campaign.h"
#include "progress/Profile.h"
#include "sim/hydraulics/HydraulicsController.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "tests/progress/Tutorial.h"
#include "ui/GameUI.h"
#include "ui/build/Panel_Recenter.h"
#include "ui/build/bars/Panel_BottomBar.h"
#include "ui/build/bars/Panel_Selection.h"
#include "ui/build/bars/Panel_TraceTool.h"
#include "ui/build/dialogs/Panel_LevelInfo.h"
#include "ui/build/help/Panel_CampaignTutorial.h"
#include "ui/build/results/Panel_LevelComplete.h"
#include "ui/build/results/Panel_LevelFailed.h"
#include "ui/build/stages/Panel_HydraulicsController.h"
#include "ui/build/tooltips/ToolTip.h"
#include "ui/popups/PopupInputField.h"
#include "ui/sandbox/create/Panel_SandboxCreateObjects.h"
#include "ui/sandbox/create/Panel_SandboxCreateVehicles.h"
#include "ui/settings/Panel_Settings.h"
#include "view/Cameras.h"
#include "view/PIP_Camera.h"
#include "view/PointsOfView.h"

using namespace engine;

namespace {

// A phone with a screen of 4.7 inches, and a player who has just got the game.
// The base class plays tutorials.
struct Phone : Tutorial {
    using Faults = std::vector<std::string>;

    // The flag and the size come before Boot(), so that whatever is built or measured while
    // booting already finds a phone.
    void SetUp() override {
        Device::SetPhone(true);
        Screen::SetSize(1334, 750);
        Boot();
    }
    // Driver::Tap() answers with the reason why a tap failed, and an empty text means success. The
    // 0.6 seconds afterwards give panels time to open or close before the next step looks at them.
    static void Tap(std::string_view path) {
        EXPECT_EQ(Driver::Tap(path), "") << path;
        Driver::RunSeconds(0.6);
    }
    // Unlike Tap(), this touches a bare place on the screen and doesn't check what is hit. Frames
    // run between down and up, so the game sees a press and a release instead of both at once.
    static void TapPixels(Vector2 place) {
        for (const bool isDown : {true, false}) {
            Input::ReportTouch(1, place, isDown);
            Driver::RunFrames();
        }
        Driver::RunSeconds(0.6);
    }
    // Turns a length on the glass into pixels, because what a thumb can hit depends on
    // millimeters. A screen of 1334 x 750 has a diagonal of about 1530 pixels, which on 4.7 inches
    // makes roughly 12.8 pixels per millimeter.
    static Vector2 Millimeters(float x, float y) { return Vector2(x, y) * Device::PixelsPerMillimeter(); }
};

TEST_F(Phone, SpeaksOfFingersFromTheFirstPictureOn) {
    EXPECT_TRUE(Ui().Object().FindBelow("MoreButton")->IsActive()) << "the bar has no room for all buttons";
    EXPECT_TRUE(Input::IsFinger());
    EXPECT_EQ(Bindings::ReplaceTags("$tips"), "<sprite name=\"lightbulb-outline\">");
    // The grid button is in the tray behind another button, so its tag becomes a path of icons
    // joined by a chevron instead of a single one.
    EXPECT_EQ(Bindings::ReplaceTags("$grid"),
              "<sprite name=\"dots-horizontal\"><sprite name=\"chevron-right\"><sprite name=\"grid\">");
    OpenLevel("1-01");
    EXPECT_TRUE(CanClick("TopBar/TipsButton"));
    // The button for tips is for fingers: it goes when a mouse is plugged in and used.
    Driver::MoveTo({600.0f, 300.0f});
    Driver::RunFrames(2);
    EXPECT_FALSE(CanClick("TopBar/TipsButton"));
}

TEST_F(Phone, KeepsRareButtonsBehindOne) {
    OpenLevel("1-04");
    EXPECT_FALSE(CanClick("TrashButton"));
    Tap("MoreButton");
    // Both checks return a list of faults. Comparing it with an empty list makes a failing test
    // print the faults themselves.
    EXPECT_EQ(CheckFingertips(), Faults());
    EXPECT_EQ(CheckInterface(), Faults());
    // Which of the two grid buttons is shown depends on the stored setting, so the test reads the
    // setting first and then expects the opposite, whatever it was.
    const bool hadGrid = Profile::m_GridEnabled;
    Tap(hadGrid ? "GridSelectedButton" : "GridButton");
    EXPECT_NE(Profile::m_GridEnabled, hadGrid);
    Tap("TrashButton");
    EXPECT_FALSE(PopUpMessage::IsActive()) << "without a bridge there is nothing to confirm";
    // A tap on the valley closes the tray of rare buttons.
    TapPixels({1200.0f, 300.0f});
    EXPECT_FALSE(CanClick("TrashButton"));
    Tap("MoreButton");
    Tap("InfoButton");
    EXPECT_TRUE(Ui().m_LevelInfo->IsActiveAndEnabled());
    EXPECT_FALSE(CanClick("TrashButton")) << "the level's info stands over the tray";
    // A single tap has to do two things here: close the level's info and bring the tray back. Both
    // take time, hence the wait for a state in which both are true.
    Tap("MoreButton");
    EXPECT_TRUE(RunUntil([] { return !Ui().m_LevelInfo->IsActiveAndEnabled() && CanClick("TrashButton"); }))
        << "the tray doesn't open below the level's info";

    // The device stops being a phone while the level is open. Within a few frames the rare buttons
    // have to be reachable without the tray, and the button that opened it has to go.
    Device::SetPhone(false);
    Driver::RunFrames(3);
    EXPECT_TRUE(CanClick("TrashButton"));
    EXPECT_FALSE(CanClick("MoreButton"));
}

// These levels have the most materials and tools.
TEST_F(Phone, EveryToolAndMaterialHasItsNameInEveryLanguage) {
    // The tray is switched on directly instead of by a tap, so that its labels are laid out and
    // have a size to measure in each language.
    SceneObject* tray = Ui().Object().FindBelow("OverflowMenu");
    for (const char* level : {"3-07", "3-08", "4-06", "6-04"}) {
        OpenLevel(level);
        tray->SetActive(true);
        for (const std::string& language : Texts::Languages()) {
            Texts::SetLanguage(language);
            Driver::RunFrames(2);
            // A shown size of 0 counts as a name that can't be read. The level, the language and
            // the button are printed, since one of many combinations may fail.
            for (const SceneObject* bar : {&Ui().m_BottomBar->Object(), tray})
                for (const Button* button : bar->GetAllBelow<Button>())
                    EXPECT_GT(button->Object().GetBelow<Label>()->ShownTextSize(), 0.0f)
                        << level << " " << language << " " << button->Object().name;
        }
    }
}

TEST_F(Phone, AThumbThatMovesTheViewOfARunIsOfferedTheWayBack) {
    OpenLevelWithBridge("1-02");
    // Set before the run starts, because this is the view to which the way back has to lead at the
    // end of the test.
    Profile::m_PointOfViewType = PointOfViewType::SIM_RIGHT;
    StartRun();
    // Asking takes time: the game runs on for 1.1 seconds first, so that an offer that comes with
    // a delay has appeared, or a withdrawn one has gone.
    const auto showsWayBack = [] {
        Driver::RunSeconds(1.1);
        return Ui().m_Recenter->IsActiveAndEnabled();
    };
    const Vector2 place(700.0f, 200.0f);
    TapPixels(place);
    EXPECT_FALSE(showsWayBack());
    // The finger goes down at 0 mm and then slides 6 mm in steps of 2. The tap before, at the same
    // place but without a slide, must not count as moving the view.
    for (const float way : {0.0f, 2.0f, 4.0f, 6.0f}) {
        Input::ReportTouch(1, place + Millimeters(way, 0.0f), true);
        Driver::RunFrames();
    }
    Input::ReportTouch(1, place + Millimeters(6.0f, 0.0f), false);
    EXPECT_TRUE(showsWayBack());
    // The next run begins with the same view.
    StopRun();
    StartRun();
    EXPECT_TRUE(showsWayBack());
    // A message at the top is added while the way back is on offer, so that the check sees both on
    // the screen together.
    GameUI::ShowMessage(ScreenMessageLocation::TOP_CENTER, Localize::Get("UI_VEHICLE_STUCK", "A"), 10.0f);
    Driver::RunFrames(2);
    EXPECT_EQ(CheckInterface(), Faults());
    Tap("MoreButton");
    EXPECT_TRUE(CanClick("OverflowMenu/CenterView"));
    EXPECT_FALSE(CanClick("PointOfViewButton")) << "it leads to the same views";
    Tap("MoreButton");
    Tap("RecenterButton");
    EXPECT_TRUE(PointsOfView::IsShown(PointOfViewType::SIM_RIGHT));
    EXPECT_FALSE(showsWayBack());
}

// The upper edge of an anchor behind the bottom bar is of no help.
TEST_F(Phone, WhoLosesSightOfAllJointsIsOfferedTheWayBack) {
    OpenLevel("1-04");
    const auto showsWayBack = [] {
        Driver::RunSeconds(1.1);
        return Ui().m_Recenter->IsActiveAndEnabled();
    };
    const Vector2 anchor = BridgeJoints::m_Joints.front()->Position().XY();
    // Moves the camera until the anchor appears at the wanted height above the bottom bar. The
    // size has to be set first, as OnScreen() depends on it.
    const auto lookFrom = [&](float pixelsAboveBar) {
        Cameras::SetOrthographicSize(2.5f);
        const Vector2 wanted(600.0f, PointOfView::ScreenRectBetweenBars().y + pixelsAboveBar);
        // The orthographic size is half the visible height, so 2.5 shows 5 units. On 750 pixels
        // that is 1/150 of a unit per pixel. If the anchor stands 30 pixels too far right, the
        // camera moves right by 0.2 units and the anchor lands where it was wanted.
        const float pixel = 5.0f / Screen::Size().y;
        Cameras::MainTransform().Translate((OnScreen(anchor) - wanted) * pixel);
    };
    EXPECT_FALSE(showsWayBack());
    lookFrom(5.0f);
    EXPECT_FALSE(showsWayBack());
    // Ten pixels lower than before, the center of the anchor is behind the bar. That is the whole
    // difference between the two cases, so the limit lies at the bar's edge.
    lookFrom(-5.0f);
    EXPECT_TRUE(showsWayBack());
    Tap("RecenterButton");
    EXPECT_TRUE(PointsOfView::IsShown(PointOfViewType::BUILD));
    EXPECT_FALSE(showsWayBack());
}

// The first goal lies on the far bank at the right, the second on the near bank at the left.
TEST_F(Phone, TheResultHidesNoWinner) {
    for (const char* level : {"3-03", "1-05"}) {
        OpenLevelWithBridge(level);
        EXPECT_EQ(TryBridge(), Outcome::Passed);
        EXPECT_TRUE(RunUntil([] { return CanClick("LevelComplete/RetryButton"); }));
        // The card can already be clicked, but may still be moving. Its place is measured after
        // this pause.
        Driver::RunSeconds(0.3);
        const Rect card = Ui().m_LevelComplete->m_LevelCompleteRectTransform->PixelRect();
        // The bounds are in units of the world and the card in pixels, so two opposite corners are
        // projected and span the rectangle that is compared.
        const Box winner = Vehicles::m_Vehicles.front()->ComputeBounds();
        EXPECT_FALSE(
            card.Overlaps(Rect::FromCorners(OnScreen(winner.Min().XY()), OnScreen(winner.Max().XY()))));
        StopRun();
    }
}

TEST_F(Phone, NothingCoversAnAnchorWhenALevelOpens) {
    // The height stays the same while the width grows, from about 1.78 to about 2.17 times the
    // height, so that both shapes of screen are covered.
    for (const int width : {1334, 1624}) {
        Screen::SetSize(width, 750);
        for (const std::string& file : ListFiles(Campaign::GetLevelsPath(), ".layout")) {
            SCOPED_TRACE(file + " at " + std::to_string(width));
            // Cuts off the extension, so "1-04.layout" opens the level "1-04".
            OpenLevel(file.substr(0, file.rfind('.')));
            for (const BridgeJoint* joint : BridgeJoints::m_Joints) {
                // The anchor's icon is taken as a square of half a unit around the joint: 0.25 to
                // each side.
                const Vector2 place = joint->Position().XY(), half(0.25f, 0.25f);
                const Rect icon = Rect::FromCorners(OnScreen(place - half), OnScreen(place + half));
                // The lower edge has to clear the trays' top and not just the bar, although no
                // tray has been opened here. Below, the upper edge is held against the space
                // between the bars.
                EXPECT_GT(icon.y, Panel_BottomBar::TopOfTrays());
                EXPECT_LT(icon.Max().y, PointOfView::ScreenRectBetweenBars().Max().y);
                for (const SandboxItem* item : SandboxItems::m_Items) {
                    // Items without a label, or with a hidden one, can't cover anything.
                    if (!item->m_Label || !item->m_Label->IsActiveAndEnabled()) continue;
                    EXPECT_FALSE(item->m_Label->m_Background->GetElement().PixelRect().Overlaps(icon))
                        << item->Object().name;
                }
            }
        }
    }
}

TEST_F(Phone, OffersKeysOnlyWhileAMouseIsUsed) {
    OpenLevel("1-04");
    // The order matters: the pass without a mouse has to come first, because moving the mouse is
    // what makes the game offer keys. Swapped, the first pass would spoil the second.
    for (const bool hasMouse : {false, true}) {
        if (hasMouse) Driver::MoveTo({600.0f, 300.0f});
        Ui().m_Settings->Open();
        if (hasMouse) Click("Settings/ControlsTab");
        EXPECT_EQ(CanClick("Settings/ControlsTab"), hasMouse);
        EXPECT_EQ(CanClick("Settings/ResetToDefaults"), hasMouse);
        Ui().m_Settings->Close();
        Driver::RunSeconds(0.5);
    }
}

// The keyboard covers the lower half of the screen.
TEST_F(Phone, NamesABridgeAboveTheKeyboard) {
    PopupInputField::Display("Name", "Old Mill", {});
    Driver::RunFrames(3);
    // The window already stands high enough, so nothing has to be lifted for the keyboard. The
    // centers of both parts have to lie above 55 percent of the height, which is 412.5 of 750
    // pixels.
    EXPECT_EQ(ScreenKeyboard::Lift(), 0.0f);
    for (const char* part : {"InputField", "OkButton"}) {
        const SceneObject* shown = Ui().Object().FindBelow("PopUpInputField")->FindBelow(part);
        EXPECT_GT(shown->Get<Element>()->PixelRect().Center().y, 0.55f * Screen::Size().y) << part;
    }
}

// The camera stands far away in these levels.
TEST_F(Phone, ReadsTheLettersAboveTheVehiclesOfWideValleys) {
    for (const char* level : {"1-08", "4-08", "6-08"}) {
        OpenLevel(level);
        EXPECT_EQ(CheckInterface(), Faults()) << level;
    }
}

TEST_F(Phone, ReadsTheToolsWhileATrayIsOpen) {
    OpenLevel("1-04");
    Tap("TraceButton");
    EXPECT_EQ(CheckInterface(), Faults());
    EXPECT_GT(Ui().Object().FindBelow("SelectButton")->GetBelow<Label>()->ShownTextSize(), 0.0f);
    EXPECT_GT(Ui().m_TraceTool->m_TangentsLockedText->ShownTextSize(), 0.0f);
}

TEST_F(Phone, TheNamesInATimelineFitInEveryLanguage) {
    OpenLevelWithBridge("Everything");  // its car stops at a checkpoint, and a later stage sends it on
    Ui().m_HydraulicsController->Object().SetActive(true);
    for (const std::string& language : Texts::Languages()) {
        Texts::SetLanguage(language);
        // The new texts need frames to be laid out before their sizes mean anything.
        Driver::RunFrames(2);
        EXPECT_EQ(CheckInterface(), Faults()) << language;
    }
}

// A button that is held says what is true now, and after a tap what has become true.
TEST_F(Phone, AHeldButtonTellsItsName) {
    OpenLevel("1-04");
    Tap("MoreButton");
    const bool hadGrid = Profile::m_GridEnabled;
    const std::string grid = hadGrid ? "GridSelectedButton" : "GridButton";
    const std::string on = "Joints snap to the grid", off = "Grid off";
    // The first entry spells out std::pair, which gives the list its type, and the bare braces
    // after it are converted to that. The words for the grid follow its present state: with the
    // grid on, "Joints snap to the grid" is expected and "Grid off" must not show.
    for (const auto& [button, words] : {std::pair(grid, hadGrid ? on : off),
                                        {"InfoButton", "About this level"},
                                        {"PointOfViewButton", Localize::Get("TOOLTIP_POINT_OF_VIEW")},
                                        {"TrashButton", "Clear the bridge"}}) {
        const Vector2 place = Ui().Object().FindBelow(button)->Get<Element>()->PixelRect().Center();
        Input::ReportTouch(1, place, true);
        Driver::RunSeconds(0.7);
        EXPECT_TRUE(Shows(words)) << button;
        EXPECT_FALSE(Shows(hadGrid ? off : on)) << button;
        // Letting go after a long hold only takes the words away. Had it counted as a press, the
        // tray or the grid would have changed, and the button could no longer be clicked below.
        Input::ReportTouch(1, place, false);
        Driver::RunFrames(2);
        EXPECT_FALSE(Shows(words)) << button;
        EXPECT_TRUE(CanClick(button)) << "who only reads shouldn't press anything";
    }
    // A short tap does switch the grid, so now the words of the other state are expected: "Grid
    // off" if it was on before.
    Tap(grid);
    EXPECT_TRUE(Shows(hadGrid ? off : on));
}

TEST_F(Phone, AMessageStandsBelowTheMenuOfViews) {
    for (const bool isPhone : {false, true}) {
        Device::SetPhone(isPhone);
        OpenLevel("1-04");
        // Ten seconds outlast the taps that follow, each of which waits 0.6 seconds, so the
        // message is still there when it is compared with the menu.
        GameUI::ShowMessage(ScreenMessageLocation::TOP_CENTER, "This level has no vehicles yet.", 10.0f);
        if (isPhone) Tap("MoreButton");
        Tap("PointOfViewButton");
        const Element& message = *Ui().Object().FindBelow("MessageTopCenter")->Get<Element>();
        const Element& menu = *Ui().Object().FindBelow("PointOfView")->Get<Element>();
        // Without this, a hidden message or menu would let the comparison succeed although nothing
        // was compared.
        ASSERT_TRUE(message.Object().IsActiveInTree() && menu.Object().IsActiveInTree());
        EXPECT_FALSE(message.PixelRect().Overlaps(menu.PixelRect())) << isPhone;
    }
}

TEST_F(Phone, ThePriceStandsBesideTheMagnifierInEveryLanguage) {
    OpenLevel("1-03");
    const Vector2 start = BridgeJoints::m_Joints.front()->Position().XY();
    Driver::UseFinger();
    Driver::MoveTo(OnScreen(start));
    // The finger stays down until the test ends, since the magnifier and the price belong to an
    // edge that is still being drawn. Only the language changes, and with it the size of the box.
    Driver::Press();
    Driver::MoveTo(OnScreen(start + Vector2(6.0f, 3.0f)));  // out of reach, which the price's box explains
    for (const std::string& language : Texts::Languages()) {
        Texts::SetLanguage(language);
        Driver::RunFrames(3);
        EXPECT_FALSE(Cameras::m_Instance->m_PIP_Camera->Covers(*Ui().m_BuildToolTip->m_RectTransform))
            << language;
    }
}

TEST_F(Phone, WordsAboutWhatIsDrawnLieNeitherBelowTheFingerNorOnItsWay) {
    OpenLevel("1-03");
    const Vector2 start = OnScreen(BridgeJoints::m_Joints.front()->Position().XY());
    const Element& price = *Ui().m_BuildToolTip->m_RectTransform;
    const Rect free = PointOfView::ScreenRectBetweenBars();
    Driver::UseFinger();
    Driver::MoveTo(start);
    Driver::Press();
    // Sweeps the finger over the free space between the bars, 100 pixels apart across and 50 apart
    // upwards, because the box has to find another place near each border.
    for (float x = 50.0f; x < free.width; x += 100.0f)
        for (float y = free.y + 20.0f; y < free.Max().y; y += 50.0f) {
            Driver::MoveTo({x, y});
            Driver::RunFrames(2);
            ASSERT_TRUE(price.Object().IsActiveInTree());
            EXPECT_FALSE(price.PixelRect().Contains({x, y})) << x << " " << y;
            EXPECT_FALSE(Cameras::m_Instance->m_PIP_Camera->Covers(price)) << x << " " << y;
        }
    // The finger goes back to the joint where it began before it lets go, so the sweep doesn't end
    // the edge somewhere else. The trace below starts with no finger down.
    Driver::MoveTo(start);
    Driver::Release();

    Tap("TraceButton");
    Drag(BridgeJoints::m_Joints.front()->Position().XY(), BridgeJoints::m_Joints.back()->Position().XY());
    Driver::RunFrames(2);
    ASSERT_TRUE(BridgeTrace::IsTraceLinePlaced());
    const ArcTracer& arc = *BridgeTrace::m_ArcTracer;
    // The point at half the arc's length stands for its top. The lower edge of the box has to be
    // more than 5 mm above it, about 64 pixels at 12.8 per millimeter.
    const float top = OnScreen(arc.GetPointAtDistance(arc.GetArcLength() / 2.0f).XY()).y;
    EXPECT_GT(Ui().m_TraceLineToolTip->m_RectTransform->PixelRect().y, top + Millimeters(0.0f, 5.0f).y);
}

TEST_F(Phone, ARefusalStandsAtTheUpperLeftUntilTheNextTouch) {
    OpenLevel("1-01");
    // With a budget of 10, anything that costs more than 20 is refused, so even a short edge of 2
    // units is enough to provoke the message.
    Budget::m_CashBudget = 10;
    Driver::UseFinger();
    Drag({0.0f, 5.0f}, {2.0f, 5.0f});
    Driver::RunFrames(2);
    // The text is read together with its markup, so the expected words need the same color around
    // them.
    const std::string words =
        GameUI::MarkupForColor("Nobody pays more than twice the budget", GameUI::BudgetTextRed());
    EXPECT_EQ(Driver::TextOf("MessageTopLeft"), words);
    Driver::MoveTo(OnScreen({2.0f, 7.0f}));
    // The touch alone has to clear the message. That is why the check comes before the release.
    Driver::Press();
    Driver::RunFrames(2);
    EXPECT_FALSE(Shows(words));
    Driver::Release();
}

// A split joint and the numbers of its pieces are close together, and a tap on a number changes the bridge at
// once. So a finger sees them only from nearby, and has to touch them exactly.
TEST_F(Phone, OnlyATapOnTheNumberOfASplitJointChangesIt) {
    OpenLevelWithBridge("3-07");
    Tap("HydraulicController");
    // Notes which part of a split joint both ends of each edge belong to, in the order of the
    // edges. Two such lists differ as soon as one piece has changed.
    const auto parts = [] {
        std::vector<SplitJointPart> all;
        for (const BridgeEdge* edge : BridgeEdges::m_Edges)
            all.insert(all.end(), {edge->m_JointAPart, edge->m_JointBPart});
        return all;
    };
    const std::vector<SplitJointPart> before = parts();
    for (const BridgeJoint* joint : BridgeJoints::m_Joints) {
        if (!joint->m_IsSplit) continue;
        // Each tap lands 1 mm beside the joint, in another direction, and has to flip whether the
        // edited phase affects it. An even number of flips leaves the joint as it was.
        for (int i = 0; i < 8; i++) {
            const float angle = static_cast<float>(i) * 0.785f;  // eighths of a circle
            const HydraulicsPhase* phase = Panel_HydraulicsController::PhaseBeingEdited();
            const bool wasIn = HydraulicsController::PhaseAffectsSplitJoint(phase, joint);
            TapPixels(OnScreen(joint->Position().XY()) + Millimeters(std::cos(angle), std::sin(angle)));
            EXPECT_NE(HydraulicsController::PhaseAffectsSplitJoint(phase, joint), wasIn) << i;
        }
    }
    // None of the taps around the joints may have reached a number, which would have changed a
    // part.
    EXPECT_EQ(parts(), before);

    const BridgeJointSelector& number = *BridgeJointSelectors::m_Selectors.front();
    EXPECT_FALSE(number.IsActiveAndEnabled());
    const Vector2 place = number.GetTransform().Position().XY();
    // Only x and y follow the number, and the camera keeps its depth. As position and size are set
    // directly, the visibility that depends on the zoom is refreshed by hand below.
    Cameras::MainTransform().SetPosition({place, Cameras::MainTransform().Position().z});
    Cameras::SetOrthographicSize(3.5f);
    Bridge::RefreshZoomDependentVisibility();
    Driver::RunFrames();
    EXPECT_TRUE(number.IsActiveAndEnabled());
    // From nearby the number is shown, but a tap 3 mm below it must still change nothing. Only the
    // tap right on it does.
    TapPixels(OnScreen(place) - Millimeters(0.0f, 3.0f));
    EXPECT_EQ(parts(), before);
    TapPixels(OnScreen(place));
    EXPECT_NE(parts(), before);
}

TEST_F(Phone, AFingerThatHasGonePointsAtNothing) {
    OpenLevelWithBridge("1-04");
    const BridgeJoint& joint = *BridgeJoints::m_Joints.back();
    // A mouse keeps pointing at its last place, but a lifted finger has none. So the joint counts
    // as pointed at exactly while the finger is down.
    for (const bool isDown : {true, false}) {
        Input::ReportTouch(1, OnScreen(joint.Position().XY()), isDown);
        Driver::RunFrames(2);
        EXPECT_EQ(joint.IsMouseOver(), isDown);
    }
}

TEST_F(Phone, FindsTheSliderThatTheTutorialAsksFor) {
    Start(TutorialType::Hydraulics);
    PlayTo(2);
    ASSERT_EQ(Stage(), 2);
    // The arrow waits behind the knob, not on it.
    const TutorialHint& arrow = *CampaignTutorial::Hints()->m_MoveHydroSliderTween;
    const Vector2 picture = arrow.Object().GetBelow<SpriteRenderer>()->GetTransform().Position().XY();
    EXPECT_GT(Distance(picture, SliderPosition()), 0.6f);
    // A finger that misses the knob by 1 mm still gets hold of it.
    const Vector2 knob = OnScreen(SliderPosition());
    // Tries one miss to each side. The finger is lifted and time passes between them, so that each
    // one has to catch the knob anew.
    for (const Vector2 miss : {Vector2(1, 0), Vector2(-1, 0), Vector2(0, 1), Vector2(0, -1)}) {
        Input::ReportTouch(1, knob + Millimeters(miss.x, miss.y), true);
        Driver::RunFrames(2);
        EXPECT_TRUE(Pistons::m_SliderFollowingMouse) << miss.x << " " << miss.y;
        Input::ReportTouch(1, knob + Millimeters(miss.x, miss.y), false);
        Driver::RunSeconds(0.6);
    }
    // The same holds for the dot onto which it has to be dragged.
    const Vector2 dot = OnScreen(arrow.m_MoveToPos);
    // Goes from the dot 1 mm back towards the knob, so the drag ends just short of its goal and
    // still has to count.
    const Vector2 end = dot + (knob - dot).Normalized() * Device::PixelsPerMillimeter();
    // The finger visits the knob, the middle and the end, with 5 frames at each, so that the
    // slider can follow before the finger lets go.
    for (const float way : {0.0f, 0.5f, 1.0f}) {
        Input::ReportTouch(1, Lerp(knob, end, way), true);
        Driver::RunFrames(5);
    }
    Input::ReportTouch(1, end, false);
    Driver::RunFrames(2);
    EXPECT_EQ(Stage(), 3);
}

TEST_F(Phone, SeesWholeWhatTheTutorialsWordsAskFor) {
    Driver::UseFinger();
    const Rect bar = Ui().Object().FindBelow("TopBar")->Get<Element>()->PixelRect();
    const Element& words = *Ui().m_CampaignTutorial->m_BottomPanelTween->Object().Get<Element>();
    int numHints = 0;
    // Counts each comparison, as most hints are only there in some steps. The place of the words
    // is measured anew each time, while the top bar's was taken once.
    const auto expectSeen = [&](const Rect& hint) {
        numHints++;
        EXPECT_FALSE(hint.Overlaps(bar) || hint.Overlaps(words.PixelRect())) << Stage();
    };
    const float width = words.Size().x;
    // Runs before the steps of the tutorials played below. It holds references to local variables,
    // so it may only be called while this test runs.
    beforeEachStep = [&] {
        EXPECT_EQ(words.Size().x, width) << Stage();
        const TutorialHints& hints = *CampaignTutorial::Hints();
        std::vector<Vector2> places;
        for (const auto& edge : hints.m_Edges) places.insert(places.end(), {edge.start, edge.end});
        for (const TutorialHint* drag : hints.Object().GetAllBelow<TutorialHint>())
            if (drag->Object().IsActiveInTree())
                places.insert(places.end(), {drag->m_StartPos, drag->m_MoveToPos});
        // Hints that are mere points are widened to squares of 2 mm, so a point that just touches
        // a panel's edge counts as covered.
        const Vector2 dot = Millimeters(1.0f, 1.0f);
        for (const Vector2 place : places)
            expectSeen(Rect::FromCorners(OnScreen(place) - dot, OnScreen(place) + dot));
        for (const TutorialMarker* marker : Ui().m_CampaignTutorial->Object().GetAllBelow<TutorialMarker>())
            if (marker->Object().IsActiveInTree()) expectSeen(marker->m_Sign->PixelRect());
        for (const Element* other :
             {Ui().m_Selection->Object().Get<Element>(), Ui().m_LevelFailed->m_Root.Get()})
            if (other->Object().IsActiveInTree()) expectSeen(other->PixelRect());
    };
    // Backwards, the right piston points down, and its slider has to go there.
    for (const auto& [type, backwards] : {std::pair{TutorialType::Basic, false},
                                          {TutorialType::Hydraulics, false},
                                          {TutorialType::Hydraulics, true}}) {
        // Has to be set before the tutorial starts and is played, as it decides which way the
        // piston is drawn.
        drawsBackwards = backwards;
        Start(type);
        PlayTo();
        ExpectPassed();
        Click("PopUpMessage/OkButton");
        Settle();
    }
    EXPECT_GT(numHints, 40);  // 0 would mean that nothing was ever compared
}

TEST_F(Phone, ItsTrayMakesRoomForWhatWasPlaced) {
    OpenLevelWithBridge("FirstBridge");
    GoTo(GameState::SANDBOX);
    // The name is read before a tray opens, as it is gone while the tray is open. It has to come
    // back once the vehicle is placed.
    const std::string name = Driver::TextOf("MessageTopLeft");
    Tap("SandboxCreateVehiclesButton");
    EXPECT_EQ(CheckFingertips(), Faults());
    EXPECT_FALSE(Shows(name)) << "the level's name would cover the first vehicles in the tray";
    Tap("SandboxCreateVehicles/Taxi");
    EXPECT_FALSE(Ui().m_SandboxCreateVehicles->IsActiveAndEnabled());
    EXPECT_TRUE(SandboxSelectionSet::GetSelectedItem());
    EXPECT_TRUE(Shows(name));

    // An object dragged out of the tray lands where the finger lets go, even if the tray covers that place.
    Tap("SandboxCreateObjectsButton");
    const SceneObject& tile = *Ui().m_SandboxCreateObjects->Object().FindBelow("FlyingObject");
    const Vector2 start = tile.Get<Element>()->PixelRect().Center(), end = start - Vector2(300.0f, 0.0f);
    // Drags 300 pixels to the left in four places: 0, 90, 210 and 300. A single jump would not
    // look like a finger that pulls something out of the tray.
    for (const float way : {0.0f, 0.3f, 0.7f, 1.0f}) {
        Input::ReportTouch(1, Lerp(start, end, way), true);
        Driver::RunFrames(2);
    }
    Input::ReportTouch(1, end, false);
    Driver::RunFrames(3);
    const SandboxItem* balloon = SandboxSelectionSet::GetSelectedItem();
    ASSERT_TRUE(balloon);
    // The selected item has to be within 100 pixels of the place where the finger let go, so a
    // balloon left at its tile, 300 pixels away, would fail.
    EXPECT_LT(Distance(OnScreen(balloon->GetTransform().Position().XY()), end), 100.0f);
}

}  // namespace
