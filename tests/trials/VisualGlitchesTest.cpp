/*
 * Clicks, drags and simulates in levels and menus, and fails on what a GlitchDetector finds
 * meanwhile. The random tests draw screen size, level and acts from the case's Fuzzer, so a seed
 * makes the same choices again. They do one act, let frames pass, then report the findings
 * together with the acts so far. The test of the swinging bridge needs no detector: it follows the
 * stress shown on each edge.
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
#include "tests/monkey/UiQuery.h"
#include "tests/progress/Tutorial.h"
#include "tests/trials/GlitchDetector.h"
#include "tests/trials/Trial.h"
#include "ui/GameUI.h"
#include "ui/menus/ActivePanels.h"
#include "ui/menus/main/Panel_MainMenuNew.h"

using namespace engine;

namespace {

// Plays what players see hundreds of times, and asks whether each frame follows from the one before.
struct VisualGlitches : Tutorial {
    static void Expect(GlitchDetector& detector, const std::string& acts) {
        for (const std::string& text : detector.TakeFindings()) ADD_FAILURE() << text << " after " << acts;
    }

    static void TakeScreen(Random& random) {
        constexpr int Sizes[][2] = {{2400, 1080}, {1334, 750}, {1280, 720}};
        const auto& [width, height] = Sizes[random.Below(std::size(Sizes))];
        Screen::SetSize(width, height);
    }

    // Returns the name of what was pressed, or an empty text if nothing was, so that callers leave
    // it out of their list of acts.
    static std::string ClickAnything(Random& random) {
        const std::vector<UiQuery::Widget> widgets = UiQuery::Widgets();
        if (widgets.empty()) return "";
        const UiQuery::Widget& widget = widgets[random.Below(widgets.size())];
        const Vector2 point = widget.rect.Center();
        if (!UiQuery::CanTouch(widget, point)) return "";
        // Outside of runs, this button is meant to jump.
        if (widget.name == "PointOfView/CenterView" && State() != GameState::SIM) return "";
        Driver::MoveTo(point);
        Driver::RunFrames(10);
        Driver::Press();
        Driver::Release();
        return widget.name;
    }

    // A hand moves the view as suddenly as it likes.
    static std::string MoveView(Random& random, GlitchDetector& detector) {
        // The check is off just for the move itself. It is on again for the frames that the test
        // runs afterwards.
        detector.checksView = false;
        if (random.Below(2)) {
            Input::ReportWheel(random.Next());
            Driver::RunFrames(2);
        } else {
            // Values in braces are computed from left to right, so the horizontal part takes the
            // first random number with every compiler.
            Drag({5.0f, 12.0f}, {5.0f + random.Next(), 12.0f + random.Next()}, 1);
        }
        detector.checksView = true;
        return "moving the view";
    }

    static std::string Act(Random& random, GlitchDetector& detector) {
        constexpr const char* Views[] = {"TopBar/LeftView", "TopBar/CenterView", "TopBar/RightView",
                                         "TopBar/SimButton", "TopBar/ExitSimButton"};
        // An open window always gets the click, and no random number is drawn then. Otherwise
        // about 4 of 16 acts click anything, 3 move the view and 9 press one of the buttons above.
        if (!ActivePanels::None() || random.Below(4) == 0) return ClickAnything(random);
        if (random.Below(4) == 0) return MoveView(random, detector);
        const char* button = Views[random.Below(std::size(Views))];
        // An empty answer from Click counts as a press; with any other, the act is left out.
        return Driver::Click(button).empty() ? button : "";
    }
};

TEST_F(VisualGlitches, InViewsAndWindows) {
    Trial::PlayCases([](Fuzzer& fuzzer) {
        Random& random = fuzzer.random;
        TakeScreen(random);
        const char* levels[] = {"1-01", "1-03", "2-04", "3-07", "4-04", "6-06"};
        OpenLevelWithBridge(levels[random.Below(std::size(levels))]);
        Driver::RunSeconds(3.0);  // until the level's name has gone
        const std::string level = Campaign::GetCurrentLayoutFilename();
        // Made after the level has opened and its name has gone, so that these changes aren't
        // taken for glitches.
        GlitchDetector detector;
        std::string acts;
        for (int i = 0; i < 40; i++) {
            const std::string act = Act(random, detector);
            // One time in three the next act comes after just 20 frames, and may meet a movement
            // that still goes on.
            Driver::RunFrames(random.Below(3) ? 60 : 20);
            // Another level and the main menu are new pictures.
            if (State() == GameState::MAIN_MENU || Campaign::GetCurrentLayoutFilename() != level) return;
            if (!act.empty()) acts += act + ", ";
            Expect(detector, acts);
        }
    });
}

TEST_F(VisualGlitches, InMenus) {
    Trial::PlayCases([](Fuzzer& fuzzer) {
        TakeScreen(fuzzer.random);
        GoTo(GameState::MAIN_MENU);
        Ui().m_MainMenuNew->Open(false);
        Driver::RunSeconds(1.0);
        GlitchDetector detector;
        detector.checksView = false;  // each of them may open another level
        std::string acts;
        // A click that leaves the main menu ends the loop, but its frames are still checked.
        for (int i = 0; i < 20 && State() == GameState::MAIN_MENU; i++) {
            const std::string act = ClickAnything(fuzzer.random);
            Driver::RunFrames(fuzzer.random.Below(3) ? 60 : 20);
            if (!act.empty()) acts += act + ", ";
            Expect(detector, acts);
        }
    });
}

// The load of each piece goes up and down several times a second.
TEST_F(VisualGlitches, WhileABridgeSwings) {
    struct Warning {
        float extreme = 0.0f;  // since it last turned
        bool sinks = false;
        // Counts the turns from sinking to rising, so one blink is a fall and a new rise.
        int numBlinks = 0;
    };
    std::map<const BridgeEdge*, Warning> warnings;
    OpenLevelWithBridge("1-07");
    StartRun();
    for (int i = 0; i < 480; i++) {
        Driver::RunFrames();
        for (BridgeEdge* edge : BridgeEdges::m_Edges) {
            const float shown = UpdateShownStress(*edge);
            EXPECT_GE(shown, edge->m_PhysicsEdge->handle->stressNormalized()) << "the warning is late";
            Warning& warning = warnings[edge];
            // How far the value has gone against its present direction; negative while it goes on
            // in that direction.
            const float back = warning.sinks ? shown - warning.extreme : warning.extreme - shown;
            // Shown values of 0.50, 0.60, 0.54 and 0.60 make one blink: 0.54 is 0.06 below the
            // peak and starts the sinking, then 0.60 is 0.06 above the low and ends it.
            if (back > 0.05f) {
                warning.numBlinks += warning.sinks;
                warning.sinks = !warning.sinks;
            }
            // Small steps back leave the extreme alone, so that they add up. From 0.60, a step to
            // 0.57 is no turn, but the next one to 0.54 is.
            if (back < 0.0f || back > 0.05f) warning.extreme = shown;
        }
    }
    for (const auto& [edge, warning] : warnings) EXPECT_LE(warning.numBlinks, 2);
}

TEST_F(VisualGlitches, WhileAPieceIsDrawn) {
    OpenLevel("FirstBridge");
    Driver::RunSeconds(3.0);
    GlitchDetector detector;
    PointAt({0.0f, 5.0f});
    Driver::Press();
    // The pointer follows a curve that gets steeper, from (0, 5) to about (1.77, 5.78), while the
    // button stays down.
    for (int i = 0; i < 60; i++) {
        const float x = 0.03f * static_cast<float>(i);
        PointAt({x, 5.0f + x * x / 4.0f});
    }
    Expect(detector, "drawing");
}

TEST_F(VisualGlitches, WhenALessonPointsAtANewButton) {
    Start(TutorialType::Basic);
    PlayTo(12);
    // Made once step 12 is reached, so the findings cover just the next step and the 30 frames
    // after it.
    GlitchDetector detector;
    DoBasicStep();
    Driver::RunFrames(30);
    Expect(detector, "selecting");
}

}  // namespace
