/*
 * Checks what objects on a canvas hear of the mouse and of a finger: the order of events, which
 * button a touch means, listeners that destroy objects, and second clicks that must be ignored.
 * Driver plays the part of the player and runs the frames. Many listeners note what they hear in
 * one list, calls, which a test takes and compares. That list outlives the fixture, so a test that
 * fills it has to empty it before it ends.
 */
#include "engine/ui/Pointer.h"

#include <gtest/gtest.h>

#include "engine/content/FieldValues.h"
#include "engine/core/Time.h"
#include "engine/platform/Driver.h"
#include "engine/platform/Input.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/Toggle.h"
#include "input/PointerEvents.h"

using namespace engine;

namespace {

std::vector<std::string> calls;

std::vector<std::string> TakeCalls() {
    return std::exchange(calls, {});
}

using Names = std::vector<std::string>;

// Notes each update in which something has happened, to show which events came in the same frame.
struct UpdateWitness : Component {
    FIELDS(UpdateWitness)
    void Update() override {
        // From the first event on, updates are noted until the list is taken. Frames before that
        // leave no trace, which is why the second click below has no "update" for its move: the
        // pointer was already there.
        if (!calls.empty()) calls.emplace_back("update");
    }
};

class PointerTest : public testing::Test {
  protected:
    // Game time stands still in these tests, so the waiting time between two clicks must not be
    // measured by it.
    PointerTest() { Time::SetScale(0.0f); }

    SceneObject& Make(const char* name, Vector2 position) {
        // The objects share one parent, and a later one lies in front of an earlier one. The tests
        // for windows and covers count on that.
        SceneObject& object = SceneObject::Make(name, &canvas.Object());
        object.Add<Element>().SetPosition(position);
        object.Add<Image>();
        return object;
    }
    static void Witness(PointerEvents& events) {
        events.RegisterOnHoverChangeDelegate([](bool on) { calls.emplace_back(on ? "enter" : "leave"); });
        events.RegisterOnDownDelegate([] { calls.emplace_back("down"); });
        events.RegisterOnUpDelegate([] { calls.emplace_back("up"); });
        events.RegisterOnClickedDelegate([] { calls.emplace_back("click"); });
    }

    Canvas& canvas = SceneObject::Make("Canvas").Add<Canvas>();
};

}  // namespace

FIELDS_OF(UpdateWitness)

TEST_F(PointerTest, EventsComeInTheirOrderAndBeforeTheUpdatesOfTheirFrame) {
    SceneObject& object = Make("Toggle", {});
    PointerEvents& events = object.Add<PointerEvents>();
    Witness(events);
    // The toggle was added after the listener that passes on events, but has to get them first.
    Toggle& toggle = object.Add<Toggle>();
    toggle.m_OnChange.Add([](bool on) { calls.emplace_back(on ? "on" : "off"); });
    object.Add<UpdateWitness>();

    EXPECT_EQ(Driver::Click("Toggle"), "");
    // These are three frames: move, press and release. The toggle changes before "click" is passed
    // on, so a listener to the click already finds the new state.
    EXPECT_EQ(TakeCalls(), (Names{"enter", "update", "down", "update", "up", "on", "click", "update"}));
    EXPECT_TRUE(events.m_IsHovering);

    toggle.m_IsInteractable = false;
    EXPECT_EQ(Driver::Click("Toggle"), "");
    EXPECT_EQ(TakeCalls(), (Names{"down", "update", "up", "click", "update"}));

    // Released elsewhere, a press is no click. An object that is hidden under the pointer gets no event for
    // that.
    Driver::Press();
    Driver::MoveTo({10, 10});
    Driver::Release();
    EXPECT_EQ(TakeCalls(), (Names{"down", "update", "leave", "update", "up", "update"}));
    EXPECT_EQ(Driver::MoveOver("Toggle"), "");
    TakeCalls();
    object.SetActive(false);
    EXPECT_FALSE(events.m_IsHovering);
    EXPECT_EQ(TakeCalls(), Names{});

    // Takes the place of the listener from Witness: the tap below notes "another", but no "click".
    events.RegisterOnClickedDelegate([] { calls.emplace_back("another"); });
    Driver::RunFrames();
    object.SetActive(true);
    // A finger is nowhere before it touches and after it is lifted, so "enter" shares a frame with
    // "down", and "leave" shares one with "up".
    EXPECT_EQ(Driver::Tap("Toggle"), "");
    EXPECT_EQ(TakeCalls(), (Names{"enter", "down", "update", "up", "another", "leave", "update"}));
}

// Buttons are 44 units wide. A finger may miss them by some units; the mouse may not.
TEST_F(PointerTest, AFingertipOnThePlateMeansTheNearestButtonThatItTouches) {
    Make("Plate", {}).Get<Element>()->SetSize({400, 100});
    SceneObject& object = Make("Button", {});
    object.Get<Element>()->SetSize({44, 44});
    int clicks = 0;
    object.Add<Button>().m_OnClick.Add([&] { clicks++; });
    const Vector2 middle = object.Get<Element>()->PixelRect().Center();
    const auto tap = [&](Vector2 place) {
        Input::ReportTouch(1, place, true);
        Driver::RunFrames();
        Input::ReportTouch(1, place, false);
        Driver::RunFrames();
        return std::exchange(clicks, 0);
    };
    // The button reaches 22 units from its middle. A tap at 30 misses it by 8 and still counts, as
    // does one that misses a corner by 6 in both directions. At 40 it is 18, which is too far.
    EXPECT_EQ(tap(middle + Vector2{30, 0}), 1);
    EXPECT_EQ(tap(middle + Vector2{0, -30}), 1);
    EXPECT_EQ(tap(middle + Vector2{28, 28}), 1);
    EXPECT_EQ(tap(middle + Vector2{40, 0}), 0);
    SceneObject& other = Make("Other", {60, 0});
    other.Get<Element>()->SetSize({44, 44});
    // Adding 10 tells these clicks from those of the first button; 11 would mean that both were
    // clicked. This button starts at 60 - 22 = 38. A tap at 28 is 6 away from the first and 10
    // from this one, and at 32 it is the other way round.
    other.Add<Button>().m_OnClick.Add([&] { clicks += 10; });
    EXPECT_EQ(tap(middle + Vector2{28, 0}), 1);
    EXPECT_EQ(tap(middle + Vector2{32, 0}), 10);
    Driver::MoveTo(middle + Vector2{30, 0});
    Driver::Press();
    Driver::Release();
    EXPECT_EQ(clicks, 0);
}

TEST_F(PointerTest, ListenersMayDestroyWhatTheyListenTo) {
    SceneObject& row = Make("Row", {});
    Button& button = row.Add<Button>();
    std::string heard;
    // Clears the list and destroys the object while the list is being called. The second listener
    // still gets its turn, as the round has already begun. The one that was added with the button
    // doesn't, because the button is gone, and neither does the relay on the same object.
    button.m_OnClick.Add([&] {
        heard += "first ";
        button.m_OnClick.RemoveAll();
        row.DestroyNow();
    });
    button.m_OnClick.Add([&] { heard += "second "; });
    button.m_OnClick.Add(&button, [&] { heard += "dead "; });
    row.Add<PointerEvents>().RegisterOnClickedDelegate([&] { heard += "relay "; });
    EXPECT_EQ(Driver::Click("Row"), "");
    EXPECT_EQ(heard, "first second ");
    EXPECT_EQ(Driver::Click("Row"), "'Row' does not exist");

    // A widget can be destroyed in any callback of a press.
    for (const std::string last : {"enter", "down", "up", "click"}) {
        SceneObject& object = Make("Brief", {});
        PointerEvents& events = object.Add<PointerEvents>();
        const auto end = [&object] { object.DestroyNow(); };
        if (last == "enter") events.RegisterOnHoverChangeDelegate([=](bool) { end(); });
        if (last == "down") events.RegisterOnDownDelegate(end);
        if (last == "up") events.RegisterOnUpDelegate(end);
        if (last == "click") events.RegisterOnClickedDelegate(end);
        Driver::MoveTo({640, 360});
        Driver::Press();
        Driver::Release();
        EXPECT_NE(Driver::GetClickFailureReason("Brief"), "") << last;
        // Moves away, so that the next object gets an "enter" of its own.
        Driver::MoveTo({10, 10});
        Driver::RunSeconds(0.6);  // the next click shouldn't make a double click
    }
}

// The button closes its window. Behind the window is a button of the menu, at the same place.
TEST_F(PointerTest, ASecondClickIsNotMeantForWhatStoodUnderTheWindow) {
    const auto add = [&](const char* name, Vector2 position) {
        Make(name, position).Add<Button>().m_OnClick.Add([name] { calls.emplace_back(name); });
    };
    add("menu", {});
    add("other", {200, 0});
    SceneObject& window = Make("Window", {});
    const auto show = [&](bool on) {
        window.SetActive(on);
        IgnoreSecondClick();
    };
    window.Add<Button>().m_OnClick.Add([&] {
        calls.emplace_back("close");
        show(false);
    });
    const Vector2 middle(640, 360), nearby(650, 365), other(840, 360);
    const auto click = [&](Vector2 at) {
        Driver::MoveTo(at);
        Driver::Press();
        const bool isSeen = Input::MouseWentDown(0);
        Driver::Release();
        return isSeen;
    };
    // A second click is dropped if it comes soon and close by, here after 0.2 seconds and up to
    // about 11 pixels away. After 0.6 seconds, or 200 pixels to the side, it counts.
    const struct {
        const char* what;
        Vector2 second;
        double secondsBetween;
        Names heard;
    } cases[] = {{"a double click", middle, 0.2, {"close"}},
                 {"of an unsteady finger", nearby, 0.2, {"close"}},
                 {"two clicks", middle, 0.6, {"close", "menu"}},
                 {"a quick hand that means another place", other, 0.0, {"close", "other"}}};
    for (const auto& [what, second, secondsBetween, heard] : cases) {
        SCOPED_TRACE(what);
        show(true);
        click(middle);
        Driver::RunSeconds(secondsBetween);
        EXPECT_EQ(click(second), heard.size() == 2) << "the game should not see an ignored click either";
        EXPECT_EQ(TakeCalls(), heard);
        // Long enough that the first click of the next case isn't taken for a second one.
        Driver::RunSeconds(0.6);
    }

    // Nor does the next row of a list, which moves up when the first one has gone.
    const Ref<SceneObject> row = &Make("Row", {0, -150});
    // This listener doesn't call IgnoreSecondClick, and still the second click must not reach the
    // new row, which is at the same place: 360 - 150 = 210.
    row->Add<Button>().m_OnClick.Add([&] {
        row->DestroyNow();
        add("next row", {0, -150});
    });
    const Vector2 list(640, 210);
    for (int i = 0; i < 2; i++) click(list);
    EXPECT_EQ(TakeCalls(), Names());
    Driver::RunSeconds(0.6);
    click(list);
    EXPECT_EQ(TakeCalls(), Names{"next row"});

    // A window that opens by itself doesn't get the second click either.
    click(middle);
    show(true);
    click(middle);
    EXPECT_EQ(TakeCalls(), Names{"menu"});
    Driver::RunSeconds(0.6);

    // Double clicks on the level itself count. A drag isn't the first click of a double click.
    show(false);
    const Vector2 level(640, 600);
    click(level);
    IgnoreSecondClick();
    // There is no button here, so the game sees the second click in spite of the call above.
    EXPECT_TRUE(click(level));
    Driver::MoveTo({640, 200});
    Driver::Press();
    Driver::MoveTo(middle);
    IgnoreSecondClick();
    Driver::Release();
    click(middle);
    EXPECT_EQ(TakeCalls(), Names{"menu"});
}

TEST_F(PointerTest, TheDriverClicksOnlyWhatAPlayerCould) {
    SceneObject& button = Make("Button", {});
    button.Add<Button>();
    Make("Far", {2000, 0});
    EXPECT_EQ(Driver::Click("Button"), "");
    EXPECT_EQ(Driver::Click("Far"), "'Far' is off the screen");
    SceneObject& cover = Make("Cover", {20, 20});
    EXPECT_EQ(Driver::Click("Button"), "'Button' is covered by 'Cover'");
    cover.SetActive(false);
    button.SetActive(false);
    EXPECT_EQ(Driver::Click("Button"), "'Button' is hidden");
}
