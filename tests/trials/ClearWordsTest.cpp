/*
 * Plays random levels by touch, on several screen sizes and in random languages, and measures how
 * much the game's floating words cover of what lies below them. Play draws a case from the dice,
 * then takes it through drawing, a run and the return to building, and calls Look at each of these
 * stages. Look compares the rectangle of each FreeRoom with widgets, magnifier, vehicles and
 * anchors, all in pixels. The text that Play hands to it names level, width, language and stage in
 * each failure.
 */
#include <algorithm>

#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "engine/picking/Collider.h"
#include "engine/platform/Device.h"
#include "engine/platform/Input.h"
#include "engine/platform/Screen.h"
#include "engine/text/Texts.h"
#include "engine/ui/Element.h"
#include "level/SandboxItem.h"
#include "level/SandboxItems.h"
#include "tests/game/Game.h"
#include "tests/monkey/Eyes.h"
#include "tests/trials/Trial.h"
#include "ui/GameUI.h"
#include "ui/widgets/FreeRoom.h"
#include "view/Cameras.h"
#include "view/PIP_Camera.h"

using namespace engine;

namespace {

// Draws and runs with a finger on phones and in all languages, and asks whether the game's words lie over
// what the player is looking at.
class ClearWords : public GameNotStarted {
  protected:
    // The profile and the phone setting have to be in place before Boot, so that the game starts
    // with them.
    void SetUp() override {
        WriteProfileOfReturningPlayer();
        Device::SetPhone(true);
        Boot();
    }

    // Returns the share of the place that the words cover.
    static float Hidden(const Rect& words, const Rect& place) {
        const float width = std::min(words.Max().x, place.Max().x) - std::max(words.x, place.x);
        const float height = std::min(words.Max().y, place.Max().y) - std::max(words.y, place.y);
        // A negative width or height means that the two lie apart, and two negative ones would
        // multiply to a positive area without the clamping. Example: words that reach 20 by 10
        // pixels into a place of 100 by 50 hide 200 / 5000 = 0.04 of it. The place must have an
        // area.
        return std::max(width, 0.0f) * std::max(height, 0.0f) / (place.width * place.height);
    }

    static void Look(const std::string& way) {
        for (const FreeRoom* room : Hub().Object().GetAllBelow<FreeRoom>()) {
            const std::string name = Eyes::NameOf(room->Object());
            const Rect words = room->Object().Get<Element>()->PixelRect();
            for (const Eyes::Widget& widget : Eyes::Widgets()) {
                // What belongs to the words themselves lies within their rectangle and would
                // always count as hidden.
                if (widget.object->IsBelow(room->Object())) continue;
                EXPECT_LT(Hidden(words, widget.place), 0.01f) << name << " on " << widget.name << way;
            }
            const Rect magnifier = Cameras::m_Instance->m_PIP_Camera->PixelRect();
            EXPECT_FALSE(words.Overlaps(magnifier)) << name << " on the magnifier" << way;
            for (const SandboxItem* item : SandboxItems::m_Items) {
                const bool isVehicle = item->m_Type == SandboxItemType::VEHICLE;
                // Vehicles count in every state, anchors only while no simulation runs, and other
                // objects not at all.
                if (!isVehicle && (item->m_Type != SandboxItemType::ANCHOR || State() == GameState::SIM))
                    continue;
                const Box box = item->m_Colliders.front()->Bounds();
                const auto onScreen = [](Vector3 corner) { return OnScreen(corner.XY()); };
                const Rect place = Rect::FromCorners(onScreen(box.Min()), onScreen(box.Max()));
                // Objects of the level may be covered up to half, while widgets allow less than 1%
                // and the magnifier no overlap.
                EXPECT_LT(Hidden(words, place), 0.5f)
                    << name << (isVehicle ? " on a vehicle" : " on an anchor") << way;
            }
        }
    }

    static void Play(Dice& dice) {
        constexpr Vector2 Screens[] = {{1334, 750}, {2400, 1080}, {1280, 720}};
        const Vector2 screen = Screens[dice.Below(std::size(Screens))];
        // Takes the widest screen as 150 mm wide and the others as 104 mm: 2400 / 150 gives 16
        // pixels per millimeter, 1280 / 104 about 12.3.
        Device::SetPixelsPerMillimeter(screen.x / (screen.x > 2000 ? 150.0f : 104.0f));
        Screen::SetSize(static_cast<int>(screen.x), static_cast<int>(screen.y));
        Texts::SetLanguage(Texts::Languages()[dice.Below(Texts::Languages().size())]);
        const char* levels[] = {"1-01", "1-02", "1-04", "1-05", "2-01",
                                "2-03", "3-02", "4-03", "5-01", "6-04"};
        const std::string level = levels[dice.Below(std::size(levels))];
        dice.Below(2) ? OpenLevel(level) : OpenLevelWithBridge(level);
        Driver::RunSeconds(2.0);
        const std::string way =
            ", " + level + " " + std::to_string(static_cast<int>(screen.x)) + " " + Texts::Language();
        for (int step = 0; step < 8; step++) {
            const auto& joints = BridgeJoints::m_Joints;
            const Vector2 from = OnScreen(joints[dice.Below(joints.size())]->Position().XY());
            const Vector2 to = from + Vector2(dice.Next(), dice.Next()) * 0.2f * screen.x;
            Input::ReportTouch(1, from, true);
            Driver::RunFrames(2);
            // The finger moves in ten steps with a frame after each, so that the game sees a
            // stroke and not a jump. It stays down for the first Look and is lifted before the
            // second.
            for (int i = 1; i <= 10; i++) {
                Input::ReportTouch(1, Lerp(from, to, static_cast<float>(i) / 10.0f), true);
                Driver::RunFrames();
            }
            Driver::RunFrames(3);
            Look(way + " drawing");
            Input::ReportTouch(1, to, false);
            Driver::RunFrames(10);
            Look(way + " drawn");
        }
        // Tap returns an empty text if it succeeds. Otherwise no run has begun, and there is no
        // end to look at.
        if (!Driver::Tap("TopBar/SimButton").empty()) return;
        RunUntil([] { return CanClick("LevelFailed/RetryButton"); }, 15.0);
        Driver::RunSeconds(0.5);
        Look(way + " at the end");
        StopRun();
        Driver::RunFrames(3);
        Look(way + " back");
    }
};

TEST_F(ClearWords, HideNothingThatThePlayerLooksAt) {
    Trial::PlayCases([](Damage& damage) { Play(damage.dice); });
}

}  // namespace
