/*
 * Queues reports of keys, text, pointer and touches in Input and checks what the game sees after
 * each BeginFrame. Reports change nothing until BeginFrame takes them, and it leaves for later
 * frames those that would hide or reorder a change. The number of BeginFrame calls between two
 * checks is therefore part of what is tested. Keys, mouse and fingers share this one queue, and
 * the first finger also acts as pointer and left button. The last test adds the clock and the
 * screen's pixel density to check where a lifting finger lets go.
 */
#include "engine/platform/Input.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <optional>

#include "engine/core/Time.h"
#include "engine/platform/DeferredKeys.h"
#include "engine/platform/Device.h"

using namespace engine;

// The key was pressed and released between two frames. The game sees the press in the first one and the
// release in the second.
TEST(Input, AKeyShowsOneChangeInAFrameAndNoneIsLost) {
    Input::ReportKey(KeyCode::Space, true);
    Input::ReportKey(KeyCode::Space, false);
    // The text is queued behind the release, so it is checked in the second frame.
    Input::ReportText("a");
    EXPECT_FALSE(Input::WentDown(KeyCode::Space));

    Input::BeginFrame();
    EXPECT_TRUE(Input::WentDown(KeyCode::Space));
    EXPECT_TRUE(Input::IsHeld(KeyCode::Space));
    EXPECT_FALSE(Input::WentUp(KeyCode::Space));
    Input::BeginFrame();
    EXPECT_TRUE(Input::WentUp(KeyCode::Space));
    EXPECT_FALSE(Input::IsHeld(KeyCode::Space));
    EXPECT_EQ(Input::TypedText(), "a");
    Input::BeginFrame();
    EXPECT_FALSE(Input::WentUp(KeyCode::Space));

    Input::ReportKey(KeyCode::LeftShift, true);
    Input::BeginFrame();
    Input::ReportKey(KeyCode::LeftShift, true);  // the keyboard repeats a held key
    Input::BeginFrame();
    EXPECT_TRUE(Input::IsHeld(KeyCode::LeftShift));
    EXPECT_FALSE(Input::WentDown(KeyCode::LeftShift));
    // This release also shows only after the next BeginFrame, as an ordinary WentUp.
    Input::ReleaseAll();
    Input::BeginFrame();
    EXPECT_TRUE(Input::WentUp(KeyCode::LeftShift));
}

// A press is shown only after the changes that came before it, so that actions keep their order.
TEST(Input, WhatIsPressedWaitsForWhatCameFirst) {
    using enum KeyCode;
    const std::pair<KeyCode, bool> reports[] = {{LeftShift, true},  {Mouse0, true},  {Space, true},
                                                {LeftShift, false}, {Mouse0, false}, {Escape, true}};
    for (const auto& [key, down] : reports) Input::ReportKey(key, down);
    // Within one frame the names follow the order of this list, not that of the reports. "-Left
    // Shift-Mouse 1" only shows that both releases shared a frame.
    const auto frame = [] {
        Input::BeginFrame();
        std::string seen;
        for (const KeyCode key : {LeftShift, Mouse0, Space, Escape}) {
            if (Input::WentDown(key)) seen += "+" + std::string(Input::NameOf(key));
            if (Input::WentUp(key)) seen += "-" + std::string(Input::NameOf(key));
        }
        return seen;
    };
    // Six reports take five frames: each press waits for a new frame if something precedes it,
    // while the two releases go together. The sixth frame is empty, so nothing is shown twice.
    for (const char* seen : {"+Left Shift", "+Mouse 1", "+Space", "-Left Shift-Mouse 1", "+Escape", ""})
        EXPECT_EQ(frame(), seen);

    Input::ReportKey(BackQuote, true);  // one key for both characters
    Input::BeginFrame();
    EXPECT_TRUE(Input::WentDown(BackQuote) && Input::WentDown(Tilde));
    Input::ReportKey(BackQuote, false);
    Input::BeginFrame();
    EXPECT_FALSE(Input::IsHeld(Tilde));

    Input::ReportTouch(7, {}, true);
    Input::ReportKey(Tab, true);
    Input::ReportTouch(7, {}, false);
    // The touch begins in the first frame, Tab goes down in the second, and the finger lifts in
    // the third. By then Tab's press is no longer new.
    for (const bool isHeld : {true, true, false}) {
        Input::BeginFrame();
        EXPECT_EQ(Input::IsMouseHeld(0), isHeld);
    }
    EXPECT_FALSE(Input::WentDown(Tab));
}

// While a window opens, keys can be held back. Here Escape only waits if another key already does, and Return
// never waits.
TEST(Input, HeldKeysKeepTheirOrderAndAreForgottenWithTheFocus) {
    using enum KeyCode;
    // Joins the names of the keys in the order in which they go down. DeferKeys is called again
    // before each BeginFrame; in a run without it, the keys still waiting come out.
    const auto pressedInSixFrames = [](bool areHeld) {
        std::string seen;
        for (int frame = 0; frame < 6; frame++) {
            if (areHeld) Input::DeferKeys(Escape, {Return});
            Input::BeginFrame();
            for (const KeyCode key : {Space, Escape, Tab, Return})
                if (Input::WentDown(key)) seen += Input::NameOf(key);
        }
        return seen;
    };
    Input::ReportKey(Space, true);
    Input::BeginFrame();
    Input::ReportKey(Space, false);
    for (const KeyCode key : {Escape, Tab, Escape, Return})
        for (const bool isDown : {true, false}) Input::ReportKey(key, isDown);
    // The first Escape passes because nothing waits yet. Tab is held back, the second Escape
    // queues behind it, and Return overtakes both. The next run, without holding back, then yields
    // Tab and Escape.
    EXPECT_EQ(pressedInSixFrames(true), "EscapeReturn");
    EXPECT_FALSE(Input::IsHeld(Space)) << "a key that was pressed earlier should still be released";
    EXPECT_EQ(pressedInSixFrames(false), "TabEscape");

    Input::ReportKey(Tab, true);
    Input::BeginFrame();
    Input::ReportKey(Tab, false);
    Input::ReportKey(Tab, true);
    // The result doesn't matter here. These frames only bring Tab's second press to the point
    // where it is held back, so that ReleaseAll has a waiting press to forget.
    pressedInSixFrames(true);
    Input::ReleaseAll();
    pressedInSixFrames(true);
    EXPECT_EQ(pressedInSixFrames(false), "");
}

// Three reports are spread over three frames: the pointer arrives at x = 10, the button goes down
// there, and only then does the pointer move on to 15. Otherwise the click would land 5 pixels
// off.
TEST(Input, APressStaysWhereItHappenedAndAHeldButtonIsOneTouch) {
    Input::ReportPointer({10.0f, 20.0f});
    Input::ReportKey(KeyCode::Mouse0, true);
    Input::ReportPointer({15.0f, 20.0f});
    Input::BeginFrame();
    EXPECT_FALSE(Input::MouseWentDown(0)) << "the pointer has to arrive in one frame and press in the next";
    EXPECT_TRUE(Input::HasPendingReports());
    Input::BeginFrame();
    EXPECT_TRUE(Input::MouseWentDown(0));
    EXPECT_EQ(Input::PointerPosition(), Vector2(10.0f, 20.0f));
    ASSERT_EQ(Input::Touches().size(), 1u);

    Input::BeginFrame();
    EXPECT_EQ(Input::PointerMovement(), Vector2(5.0f, 0.0f));
    EXPECT_EQ(Input::Touches()[0].movement, Vector2(5.0f, 0.0f));
    Input::ReportKey(KeyCode::Mouse0, false);
    Input::BeginFrame();
    EXPECT_TRUE(Input::MouseWentUp(0));
    EXPECT_TRUE(Input::Touches().empty());
}

// `7` and `8` are the ids that the system gives the fingers.
TEST(Input, TheFirstFingerIsThePointerAndItsButton) {
    // Unlike two key presses, two fingers may land in the same frame. The pointer jumps to the
    // first one, but the jump doesn't count as movement.
    Input::ReportTouch(7, {100.0f, 50.0f}, true);
    Input::ReportTouch(8, {200.0f, 50.0f}, true);
    Input::BeginFrame();
    EXPECT_TRUE(Input::MouseWentDown(0));
    EXPECT_EQ(Input::PointerPosition(), Vector2(100.0f, 50.0f));
    EXPECT_EQ(Input::PointerMovement(), Vector2());
    EXPECT_EQ(Input::Touches().size(), 2u);

    // Finger 8 reports first, yet the pointer keeps following finger 7, and the touches keep their
    // order.
    Input::ReportTouch(8, {210.0f, 50.0f}, true);
    Input::ReportTouch(7, {100.0f, 60.0f}, true);
    Input::BeginFrame();
    EXPECT_EQ(Input::PointerMovement(), Vector2(0.0f, 10.0f));
    EXPECT_EQ(Input::Touches()[1].movement, Vector2(10.0f, 0.0f));

    // The remaining finger is still a touch, but it isn't the pointer. A new finger can become that.
    Input::ReportTouch(7, {100.0f, 60.0f}, false);
    Input::BeginFrame();
    EXPECT_TRUE(Input::MouseWentUp(0));
    EXPECT_EQ(Input::Touches().size(), 1u);
    Input::ReportTouch(8, {210.0f, 50.0f}, false);
    Input::ReportTouch(9, {30.0f, 30.0f}, true);
    // Finger 9 lands and lifts before a frame begins. As with a key, the lift waits one frame, so
    // the press can be seen.
    Input::ReportTouch(9, {30.0f, 30.0f}, false);
    Input::BeginFrame();
    EXPECT_TRUE(Input::MouseWentDown(0));
    EXPECT_EQ(Input::PointerPosition(), Vector2(30.0f, 30.0f));
    Input::BeginFrame();
    EXPECT_TRUE(Input::MouseWentUp(0));
    EXPECT_TRUE(Input::Touches().empty());
}

TEST(Input, AMouseThatMovesTakesOverFromTheLastFinger) {
    Input::ReportTouch(7, {100.0f, 50.0f}, true);
    Input::BeginFrame();
    Input::ReportPointer({110.0f, 50.0f});
    Input::BeginFrame();
    EXPECT_TRUE(Input::IsFinger()) << "a small movement of the mouse should not end the touch";
    // The finger lifts 10 pixels from where it landed, which still counts as a tap. The mouse's
    // next move, reported along with the lift, must not hide that tap.
    Input::ReportTouch(7, {110.0f, 50.0f}, false);
    Input::ReportPointer({120.0f, 50.0f});
    Input::BeginFrame();
    EXPECT_TRUE(Input::IsTap());
    Input::BeginFrame();
    EXPECT_FALSE(Input::IsFinger());
}

TEST(Input, AFingerThatTheWindowHasLostPressesNothingMore) {
    Input::ReportTouch(7, {100.0f, 50.0f}, true);
    Input::BeginFrame();
    Input::ReleaseAll();
    Input::BeginFrame();
    EXPECT_TRUE(Input::MouseWentUp(0));
    // The system may still report a finger that ReleaseAll has ended. Neither its movement nor its
    // lift may start a new touch.
    Input::ReportTouchMovement(7, {120.0f, 50.0f});
    Input::ReportTouch(7, {120.0f, 50.0f}, false);
    Input::BeginFrame();
    EXPECT_FALSE(Input::AnyKeyWentDown());
    EXPECT_TRUE(Input::Touches().empty());
}

// Each hand says where its finger is, in millimeters, until it lifts at time 0. The fingertip rolls as it
// lifts.
TEST(Input, AFingerThatRestedLetsGoWhereItRested) {
    // Without `meant`, the position one frame before the lift is expected, which depends on the
    // frame rate. "corrects quickly" gives about 0.92 mm at 120 frames per second, but 0.5 mm at
    // 20.
    constexpr struct {
        const char* name;
        float (*place)(float time);
        std::optional<float> meant;  // or where the last frame showed the finger
    } Hands[] = {
        {"slips as it lifts", [](float time) { return time < 0.0f ? 0.0f : 0.6f; }, 0.0f},
        {"rolls before it lifts", [](float time) { return std::max(time + 0.08f, 0.0f) * 8.0f; }, 0.0f},
        {"trembles, and slips",
         [](float time) { return time < 0.0f ? 0.05f * std::sin(40.0f * time) : 0.6f; }, 0.0f},
        {"corrects a little, and slips",
         [](float time) { return time < -0.4f  ? 0.0f
                                 : time < 0.0f ? 0.8f
                                               : 1.4f; }, 0.8f},
        {"drags, rests briefly, and slips",
         [](float time) { return time < 0.0f ? std::min(time + 0.1f, 0.0f) * 100.0f : 0.5f; }, 0.0f},
        {"drags, rests briefly, and rolls",
         [](float time) {
             // The drag arrives at 0 at -0.15 s and rests until -0.05 s. Then the finger rolls 0.5
             // mm by the time it lifts, which must be ignored.
             return std::min(time + 0.15f, 0.0f) * 100.0f + std::max(time + 0.05f, 0.0f) * 10.0f;
         },
         0.0f},
        {"corrects quickly", [](float time) { return std::max(time + 0.1f, 0.0f) * 10.0f; }, {}},
        {"goes elsewhere", [](float time) { return std::max(time + 0.1f, 0.0f) * 100.0f; }, 10.0f},
        {"is slow", [](float time) { return 2.0f * time; }, 0.0f},
        {"is fast", [](float time) { return 200.0f * time; }, 0.0f},
        {"taps", [](float time) { return time < 0.0f ? -100.0f : -99.5f; }, -100.0f},
    };
    constexpr float PixelsPerMillimeter = 13.0f;
    Device::SetPixelsPerMillimeter(PixelsPerMillimeter);
    for (const auto& hand : Hands)
        for (const int framesPerSecond : {120, 60, 20}) {
            // The clock advances by the same step as the hand's time, so a rest of 0.1 s also
            // lasts 0.1 s for the engine.
            const auto frame = [&] {
                Input::BeginFrame();
                Time::BeginFrame(1.0 / framesPerSecond);
            };
            const float meant = hand.meant.value_or(hand.place(-1.0f / static_cast<float>(framesPerSecond)));
            // Only the hand that taps has a target this far left. It touches for a tenth of a
            // second, the others for a whole one.
            const bool isTap = meant < -90.0f;
            // The last round, with `left` at 0, reports the lift itself at place(0).
            for (int left = isTap ? framesPerSecond / 10 : framesPerSecond; left >= 0; left--) {
                const float time = -static_cast<float>(left) / static_cast<float>(framesPerSecond);
                Input::ReportTouch(1, {hand.place(time) * PixelsPerMillimeter, 0.0f}, left > 0);
                frame();
            }
            while (!Input::MouseWentUp(0)) frame();
            // The lift may be shown some frames after its report, so the position is read in the
            // frame that shows it.
            EXPECT_NEAR(Input::PointerPosition().x / PixelsPerMillimeter, meant, 0.15f)
                << hand.name << " at " << framesPerSecond;
        }
}
