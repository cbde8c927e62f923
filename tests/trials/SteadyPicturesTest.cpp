/*
 * Plays scenes and fails when a Watcher finds frames that don't follow from those before. A test
 * first brings the game to a calm state, then creates the watcher, acts and runs frames, and
 * passes it to Expect, which reports the findings with the actions that led there. Two tests act
 * at random with the dice of their case, the others follow a fixed course. The swinging bridge is
 * judged without a watcher, by the stress shown for each edge.
 */
#include <algorithm>
#include <map>

#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/edges/StressColors.h"
#include "engine/platform/Screen.h"
#include "physics/bodies/EdgeHandle.h"
#include "physics/glue/Edge.h"
#include "progress/Campaign.h"
#include "tests/monkey/Eyes.h"
#include "tests/progress/Tutorial.h"
#include "tests/trials/Trial.h"
#include "tests/trials/Watcher.h"
#include "ui/GameUI.h"
#include "ui/menus/ActivePanels.h"
#include "ui/menus/main/Panel_MainMenuNew.h"

using namespace engine;

namespace {

// Plays what players see hundreds of times, and asks whether each frame follows from the one before.
struct SteadyPictures : Tutorial {
    static void Expect(Watcher& watcher, const std::string& way) {
        for (const std::string& finding : watcher.Take()) ADD_FAILURE() << finding << " after " << way;
    }

    static void TakeScreen(Dice& dice) {
        // One shape of 20:9 and two of about 16:9, as the layout depends on the screen.
        constexpr int Sizes[][2] = {{2400, 1080}, {1334, 750}, {1280, 720}};
        const auto& [width, height] = Sizes[dice.Below(std::size(Sizes))];
        Screen::SetSize(width, height);
    }

    // Returns the name of the clicked widget, or an empty text if nothing was clicked. It tries
    // just one widget, so a turn may pass without an action.
    static std::string ClickAnything(Dice& dice) {
        const std::vector<Eyes::Widget> widgets = Eyes::Widgets();
        if (widgets.empty()) return "";
        const Eyes::Widget& widget = widgets[dice.Below(widgets.size())];
        const Vector2 place = widget.place.Center();
        if (!Eyes::CanTouch(widget, place)) return "";
        // Outside of runs, this button is meant to jump.
        if (widget.name == "PointOfView/CenterView" && State() != GameState::SIM) return "";
        Driver::MoveTo(place);
        // Lets the pointer rest on the widget first, so that changes from hovering are seen apart
        // from those of the click.
        Driver::RunFrames(10);
        Driver::Press();
        Driver::Release();
        return widget.name;
    }

    // A hand moves the view as suddenly as it likes.
    static std::string MoveView(Dice& dice, Watcher& watcher) {
        // The frames of the movement have to run before seesView is set again, or the watcher
        // would report the jump.
        watcher.seesView = false;
        if (dice.Below(2)) {
            Input::ReportWheel(dice.Next());
            Driver::RunFrames(2);
        } else {
            Drag({5.0f, 12.0f}, {5.0f + dice.Next(), 12.0f + dice.Next()}, 1);
        }
        watcher.seesView = true;
        return "moving the view";
    }

    static std::string Act(Dice& dice, Watcher& watcher) {
        constexpr const char* Views[] = {"TopBar/LeftView", "TopBar/CenterView", "TopBar/RightView",
                                         "TopBar/SimButton", "TopBar/ExitSimButton"};
        // An open panel always gets a click on some widget. Otherwise 4 of 16 turns do that, 3
        // move the view and 9 press one of the buttons above.
        if (!ActivePanels::None() || dice.Below(4) == 0) return ClickAnything(dice);
        if (dice.Below(4) == 0) return MoveView(dice, watcher);
        const char* button = Views[dice.Below(std::size(Views))];
        // A button that can't be clicked at the moment counts as no action.
        return Driver::Click(button).empty() ? button : "";
    }
};

TEST_F(SteadyPictures, InViewsAndWindows) {
    Trial::PlayCases([](Damage& damage) {
        Dice& dice = damage.dice;
        TakeScreen(dice);
        const char* levels[] = {"1-01", "1-03", "2-04", "3-07", "4-04", "6-06"};
        OpenLevelWithBridge(levels[dice.Below(std::size(levels))]);
        Driver::RunSeconds(3.0);  // until the level's name has gone
        const std::string level = Campaign::GetCurrentLayoutFilename();
        // Created after the wait, or the vanishing name would be among its findings.
        Watcher watcher;
        std::string way;
        for (int i = 0; i < 40; i++) {
            const std::string act = Act(dice, watcher);
            // A third of the turns wait only 20 frames, so that the next action can interrupt a
            // change still under way.
            Driver::RunFrames(dice.Below(3) ? 60 : 20);
            // Another level and the main menu are new pictures.
            if (State() == GameState::MAIN_MENU || Campaign::GetCurrentLayoutFilename() != level) return;
            if (!act.empty()) way += act + ", ";
            Expect(watcher, way);
        }
    });
}

TEST_F(SteadyPictures, InMenus) {
    Trial::PlayCases([](Damage& damage) {
        TakeScreen(damage.dice);
        GoTo(GameState::MAIN_MENU);
        Hub().m_MainMenuNew->Open(false);
        Driver::RunSeconds(1.0);
        Watcher watcher;
        watcher.seesView = false;  // each of them may open another level
        std::string way;
        // If a click leads out of the main menu, its frames are still judged before the loop ends.
        for (int i = 0; i < 20 && State() == GameState::MAIN_MENU; i++) {
            const std::string act = ClickAnything(damage.dice);
            Driver::RunFrames(damage.dice.Below(3) ? 60 : 20);
            if (!act.empty()) way += act + ", ";
            Expect(watcher, way);
        }
    });
}

// The load of each piece goes up and down several times a second.
TEST_F(SteadyPictures, WhileABridgeSwings) {
    // Follows one edge's shown stress from turn to turn. A new edge starts as rising from zero.
    struct Warning {
        float extreme = 0.0f;  // since it last turned
        bool sinks = false;
        int numBlinks = 0;
    };
    std::map<const BridgeEdge*, Warning> warnings;
    OpenLevelWithBridge("1-07");
    StartRun();
    for (int i = 0; i < 480; i++) {
        Driver::RunFrames();
        for (BridgeEdge* edge : BridgeEdges::m_Edges) {
            const float shown = StressToShow(*edge);
            // The shown value may linger above the real stress, but must not fall below it.
            EXPECT_GE(shown, edge->m_PhysicsEdge->handle->stressNormalized()) << "the warning is late";
            Warning& warning = warnings[edge];
            // How far the value has come back from its extreme, against its current direction;
            // negative if it went on. Rising with an extreme of 0.60, a value of 0.54 gives 0.06
            // and counts as a turn, while 0.57 doesn't.
            const float back = warning.sinks ? shown - warning.extreme : warning.extreme - shown;
            if (back > 0.05f) {
                // Must come before the flip: only a turn from sinking to rising adds one, so a
                // fall and a new rise make one blink.
                warning.numBlinks += warning.sinks;
                warning.sinks = !warning.sinks;
            }
            // In between, the extreme stays, so that a slow return in small steps still adds up to
            // a turn.
            if (back < 0.0f || back > 0.05f) warning.extreme = shown;
        }
    }
    for (const auto& [edge, warning] : warnings) EXPECT_LE(warning.numBlinks, 2);
}

TEST_F(SteadyPictures, WhileAPieceIsDrawn) {
    OpenLevel("FirstBridge");
    Driver::RunSeconds(3.0);
    Watcher watcher;
    PointAt({0.0f, 5.0f});
    Driver::Press();
    for (int i = 0; i < 60; i++) {
        // The pointer follows a curve from (0, 5) to about (1.77, 5.78), so both length and
        // direction of the piece change little by little.
        const float way = 0.03f * static_cast<float>(i);
        PointAt({way, 5.0f + way * way / 4.0f});
    }
    Expect(watcher, "drawing");
}

TEST_F(SteadyPictures, WhenALessonPointsAtANewButton) {
    Start(TutorialType::Basic);
    PlayTo(12);
    // Begins right before the step, so that only the change to the new button is judged.
    Watcher watcher;
    DoBasicStep();
    Driver::RunFrames(30);
    Expect(watcher, "selecting");
}

}  // namespace
