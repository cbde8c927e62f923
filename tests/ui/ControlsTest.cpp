#include <gtest/gtest.h>

#include "engine/content/FieldValues.h"
#include "engine/platform/Driver.h"
#include "engine/platform/Window.h"
#include "engine/ui/Animator.h"
#include "engine/ui/InterfaceCheck.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/DropDown.h"
#include "engine/ui/controls/ScrollBar.h"
#include "engine/ui/controls/ScrollView.h"
#include "engine/ui/controls/Slider.h"
#include "engine/ui/controls/TextField.h"
#include "engine/ui/controls/Toggle.h"
#include "tests/ui/UiScene.h"

using namespace engine;

namespace {

// Counts how often the animation that closes a window has ended.
struct ClosingWindow : Component, AnimatorListener {
    FIELDS(ClosingWindow)
    int ends = 0;
    void OnAnimationEventTransitionedOut() override {
        ends++;
        Object().SetActive(false);
    }
};

// Plays the engine's controls on the panel "widgets", which holds at least one of each.
class ControlsTest : public UiScene {
  protected:
    ControlsTest() { Open(); }
    void Open() {
        panel = &Show("panels/widgets");
        Driver::RunFrames();  // the scroll bar gets its size after the first layout
    }
    template <class T>
    T& Find(std::string_view name) {
        return *panel->FindBelow(name)->Get<T>();
    }
    static Vector2 MiddleOf(const Component& component) {
        return component.Object().Get<Element>()->PixelRect().Center();
    }
    static void Hold(KeyCode key, KeyCode struck) {
        Input::ReportKey(key, true);
        Driver::RunFrames();
        Driver::PressKey(struck);
        Input::ReportKey(key, false);
        Driver::RunFrames();
    }

    SceneObject* panel = nullptr;
};

}  // namespace

FIELDS_OF(ClosingWindow)

TEST_F(ControlsTest, ButtonsAndTogglesAnswerThePlayer) {
    int clicks = 0, changes = 0;
    Find<Button>("Build").m_OnClick.Add([&] { clicks++; });
    Find<Button>("Locked").m_OnClick.Add([&] { clicks += 100; });
    // Only the left button and a finger click.
    // The right button (1) and the disabled button "Locked" do nothing.
    EXPECT_EQ(Driver::Click("Build"), "");
    EXPECT_EQ(Driver::Tap("Build"), "");
    EXPECT_EQ(Driver::Click("Build", 1), "");
    EXPECT_EQ(Driver::Click("Locked"), "");
    EXPECT_EQ(clicks, 2);

    Toggle& grid = Find<Toggle>("Grid");
    SceneObject* mark = grid.Object().FindBelow("Mark");
    grid.m_OnChange.Add([&](bool on) {
        EXPECT_EQ(on, grid.IsOn());
        changes++;
    });
    EXPECT_TRUE(mark->IsActive());
    EXPECT_EQ(Driver::Click("Grid"), "");
    EXPECT_FALSE(grid.IsOn());
    EXPECT_FALSE(mark->IsActive());
    // m_OnChange reports real changes only.
    grid.SetOn(false);
    EXPECT_EQ(changes, 1);
    grid.SetOn(true);
    EXPECT_EQ(changes, 2);
}

TEST_F(ControlsTest, SlidersFollowThePointerAndTellOnlyOfChanges) {
    Slider& slider = Find<Slider>("Volume");
    std::vector<float> values;
    slider.m_OnChange.Add([&](float value) { values.push_back(value); });
    EXPECT_EQ(Driver::Click("Volume"), "");
    ASSERT_EQ(values.size(), 1u);
    EXPECT_NEAR(slider.Value(), 0.5f, 0.01f);
    Driver::Press();
    Driver::MoveTo(MiddleOf(slider) + Vector2(2000, 50));
    Driver::Release();
    EXPECT_EQ(slider.Value(), 1.0f);
    slider.SetValue(5.0f);  // clamped to 1, which is no change
    EXPECT_EQ(values.size(), 2u);
    slider.SetLimits(0.0f, 0.5f);
    EXPECT_EQ(values.back(), 0.5f);
}

TEST_F(ControlsTest, DropDownsOpenAListOverEverything) {
    DropDown& place = Find<DropDown>("Place");
    std::vector<int> values;
    place.m_OnChange.Add([&](int value) { values.push_back(value); });
    EXPECT_EQ(Driver::Click("Place"), "");
    Driver::RunFrames();
    EXPECT_EQ(Driver::Click("Dropdown List/Item 1: Volcano"), "");
    EXPECT_EQ(values, std::vector<int>{1});
    EXPECT_EQ(place.Caption()->Text(), "Volcano");
    EXPECT_FALSE(place.IsOpen());

    // A click beside the list only closes it.
    EXPECT_EQ(Driver::Click("Place"), "");
    Driver::RunFrames();
    EXPECT_EQ(Driver::GetClickFailureReason("Languages"), "'Languages' is covered by 'Blocker'");
    Driver::MoveTo({20, 20});
    Driver::Press();
    Driver::Release();
    EXPECT_FALSE(place.IsOpen());
    EXPECT_EQ(Driver::Click("Build"), "");

    place.SetValue(1);
    EXPECT_EQ(values.size(), 1u);
    place.SetValue(-1);
    EXPECT_EQ(place.Caption()->Text(), "");
    place.ClearOptions();
    place.AddOptions({"a", "b"});
    place.SetValue(7);  // clamped to the last option
    EXPECT_EQ(values, (std::vector<int>{1, -1, 1}));
}

TEST_F(ControlsTest, TextFieldsAreWrittenWithTheKeys) {
    TextField& name = Find<TextField>("Name");
    name.m_CharacterLimit = 8;
    std::vector<std::string> ends;
    name.m_OnEndEdit.Add([&](const std::string& text) { ends.push_back(text); });
    Driver::Type("lost");  // nothing has the focus yet
    EXPECT_EQ(name.Text(), "");
    EXPECT_EQ(Driver::Click("Name"), "");
    Driver::Type("Brücke");
    Driver::PressKey(KeyCode::LeftArrow);
    Driver::PressKey(KeyCode::LeftArrow);
    Driver::PressKey(KeyCode::LeftArrow);
    Driver::PressKey(KeyCode::Backspace);
    EXPECT_EQ(name.Text(), "Brcke");
    Driver::Type("ü橋橋橋橋");  // the limit of 8 characters cuts off the last two
    EXPECT_EQ(name.Text(), "Brü橋橋cke");
    Hold(KeyCode::LeftShift, KeyCode::Home);
    Hold(KeyCode::LeftControl, static_cast<KeyCode>('x'));
    EXPECT_EQ(name.Text(), "cke");
    EXPECT_EQ(Window::ClipboardText(), "Brü橋橋");
    Driver::PressKey(KeyCode::End);
    Hold(KeyCode::LeftControl, static_cast<KeyCode>('v'));
    EXPECT_EQ(name.Text(), "ckeBrü橋橋");
    EXPECT_TRUE(ends.empty());

    // Return takes the focus away in the same frame, a click elsewhere at once.
    // Each of the two ends the edit once.
    Input::ReportKey(KeyCode::Return, true);
    Driver::RunFrames();
    EXPECT_FALSE(name.HasFocus());
    EXPECT_EQ(Driver::Click("Name"), "");
    Driver::Type("all of it replaced");
    EXPECT_EQ(Driver::Click("Build"), "");
    EXPECT_EQ(ends, (std::vector<std::string>{"ckeBrü橋橋", "all of i"}));

    // Two quick presses select the whole text, so that typing replaces it. A single press sets the caret.
    const auto press = [&](float pause) {
        Driver::RunSeconds(pause);
        EXPECT_EQ(Driver::Click("Name"), "");
    };
    press(1.0f);
    press(0.0f);
    Driver::Type("one");
    EXPECT_EQ(name.Text(), "one");
    press(1.0f);
    Driver::Type("!");
    EXPECT_EQ(name.Text().size(), 4u);

    // Tab moves the focus to the next text field of the panel,
    // and from the last to the first; with Shift it goes back.
    const TextField& height = Find<TextField>("InputField");
    Driver::PressKey(KeyCode::Tab);
    EXPECT_TRUE(height.HasFocus());
    Driver::PressKey(KeyCode::Tab);
    EXPECT_TRUE(name.HasFocus());
    Hold(KeyCode::LeftShift, KeyCode::Tab);
    EXPECT_TRUE(height.HasFocus());
    Driver::PressKey(KeyCode::Return);
    ends.resize(2);  // forget the edits that Tab has ended

    // SetText ignores the character limit, ends no edit, and calls m_OnChange only when the text differs,
    // even from within the listener.
    int changes = 0;
    name.m_OnChange.Add([&](const std::string& text) {
        changes++;
        name.SetText(text.substr(0, 12));
    });
    name.SetText("longer than the limit");
    name.SetText("longer than ");
    EXPECT_EQ(name.Text(), "longer than ");
    EXPECT_EQ(changes, 2);
    EXPECT_EQ(ends.size(), 2u);
}

TEST_F(ControlsTest, ArrowKeysMoveTheCaretToTheirSideAndPastWholeLetters) {
    TextField& name = Find<TextField>("Name");
    EXPECT_EQ(Driver::Click("Name"), "");
    Driver::Type("שִׁבג");
    Driver::PressKey(KeyCode::Home);
    Driver::PressKey(KeyCode::LeftArrow);
    Driver::Type("1");
    EXPECT_EQ(name.Text(), "שִׁ1בג");
    Driver::PressKey(KeyCode::End);
    Driver::PressKey(KeyCode::RightArrow);
    Driver::Type("2");
    EXPECT_EQ(name.Text(), "שִׁ1ב2ג");
}

TEST_F(ControlsTest, WhatIsTypedFasterThanTheFramesShowsAtOnceAndInOrder) {
    TextField& name = Find<TextField>("Name");
    const auto strike = [](KeyCode key, std::string_view written = "") {
        Input::ReportKey(key, true);
        if (!written.empty()) Input::ReportText(written);
        Input::ReportKey(key, false);
    };
    const auto write = [&](std::string_view letters) {
        for (const char& letter : letters) strike(static_cast<KeyCode>(letter), {&letter, 1});
    };
    EXPECT_EQ(Driver::Click("Name"), "");
    Input::ReportKey(KeyCode::LeftShift, true);
    strike(LetterKey('T'), "T");
    Input::ReportKey(KeyCode::LeftShift, false);
    write("he hill");
    strike(KeyCode::Backspace);
    write("t");
    Driver::RunFrames();
    EXPECT_EQ(name.Text(), "The hilt");

    strike(KeyCode::Return);
    write("ab");
    Driver::RunFrames();
    EXPECT_EQ(name.Text(), "The hilt") << "Return has left the field, so it takes no more letters";
}

TEST_F(ControlsTest, TextFieldsShowAsMuchAsFits) {
    TextField& name = Find<TextField>("Name");
    const auto shift = [&] { return name.Object().FindBelow("Text")->Get<Element>()->Position().x; };
    EXPECT_EQ(Driver::Click("Name"), "");
    Driver::Type(std::string(80, 'm'));
    EXPECT_LT(shift(), 0.0f);
    name.SetText("All of this fits");
    Driver::RunFrames();
    EXPECT_EQ(shift(), 0.0f);
}

TEST_F(ControlsTest, ListsScrollByWheelFingerAndBar) {
    ScrollView& view = Find<ScrollView>("Languages");
    int clicks = 0;
    SceneObject* text = view.Object().FindBelow("Text");
    text->Get<Label>()->m_TakesHits = true;
    text->Add<Button>().m_OnClick.Add([&] { clicks++; });
    const Vector2 middle = MiddleOf(view);
    EXPECT_EQ(view.VerticalPosition(), 1.0f);
    Driver::MoveTo(middle);
    Input::ReportWheel(-1.0f);
    Driver::RunFrames();
    EXPECT_NEAR(view.Content()->Position().y, view.m_WheelStep, 0.1f);
    view.ScrollToTop();

    // Dragging a row scrolls the list instead of pressing the row, and the list rolls on after the release.
    EXPECT_EQ(Driver::GetClickFailureReason("Languages/Text"), "");
    const Vector2 row = text->Get<Element>()->PixelRect().Center();
    const auto fling = [row](float step) {
        Driver::MoveTo(row);
        Driver::Press();
        for (int i = 1; i <= 3; i++) Driver::MoveTo(row + Vector2(0, step * static_cast<float>(i)));
        Driver::Release();
    };
    fling(15.0f);
    const float released = view.Content()->Position().y;
    EXPECT_GT(released, 25.0f);
    Driver::RunFrames(5);
    EXPECT_GT(view.Content()->Position().y, released);
    EXPECT_EQ(clicks, 0);
    // A list that is hidden while it rolls has stopped when it shows again.
    panel->SetActive(false);
    panel->SetActive(true);
    const float reopened = view.Content()->Position().y;
    Driver::RunFrames(5);
    EXPECT_EQ(view.Content()->Position().y, reopened);

    // A tap that stops a rolling list doesn't press the row under the finger; the next tap does.
    view.ScrollToTop();
    Driver::UseFinger();
    fling(8.0f);
    for (const int expected : {0, 1}) {
        EXPECT_EQ(Driver::Tap("Languages/Text"), "");
        EXPECT_EQ(clicks, expected);
    }
    // A list that was flung against its end stands still, so the first tap presses.
    view.ScrollToTop();
    fling(-15.0f);
    EXPECT_EQ(Driver::Tap("Languages/Text"), "");
    EXPECT_EQ(clicks, 2);
    Driver::UseFinger(false);

    EXPECT_EQ(Driver::MoveOver("Languages/Bar"), "");
    Driver::Press();
    Driver::MoveTo(middle - Vector2(0, 1000));
    Driver::Release();
    EXPECT_EQ(view.VerticalPosition(), 0.0f);
    // With little content left, the list stands at its top and needs no scroll bar.
    panel->FindBelow("Tiles")->SetActive(false);
    text->SetActive(false);
    Driver::RunFrames(2);
    EXPECT_EQ(view.VerticalPosition(), 1.0f);
    EXPECT_FALSE(view.Object().FindBelow("Bar")->IsActive());
}

TEST_F(ControlsTest, WindowsOpenAndCloseWhileTheGameStandsStill) {
    panel->SetActive(false);
    auto& window = panel->Add<ClosingWindow>();
    auto& animator = panel->Add<Animator>();
    const auto open = [&] {
        panel->SetActive(true);
        animator.SetBool("visible", true);
    };
    for (int i = 0; i < 3; i++) {
        panel->SetActive(false);
        open();
    }
    Driver::RunSeconds(0.1);
    EXPECT_LT(panel->transform.LocalScale().x, 0.99f);  // still growing, however often the window was shown
    Driver::RunSeconds(0.15);
    EXPECT_EQ(Driver::Click("Build"), "");
    animator.SetBool("visible", false);
    Driver::RunSeconds(0.05);
    EXPECT_TRUE(animator.IsClosing());
    // A window that is closing takes no clicks.
    int clicks = 0;
    Find<Button>("Build").m_OnClick.Add([&] { clicks++; });
    EXPECT_EQ(Driver::Click("Build"), "");
    EXPECT_EQ(clicks, 0);

    // A window that is opened again while it closes stays open.
    open();
    Driver::RunSeconds(0.3);
    EXPECT_EQ(window.ends, 0);
    animator.SetBool("visible", false);
    Driver::RunSeconds(0.2);
    EXPECT_EQ(window.ends, 1);
    EXPECT_FALSE(panel->IsActive());

    // With "instant", a window closes without its animation.
    open();
    animator.Advance(0.0f);
    Driver::RunSeconds(0.25);
    animator.SetBool("instant", true);
    animator.SetBool("visible", false);
    animator.Advance(0.0f);
    EXPECT_EQ(window.ends, 2);

    // A window that is closed in the frame in which it was opened reports its end, too.
    open();
    animator.SetBool("visible", false);
    Driver::RunFrames();
    EXPECT_EQ(window.ends, 3);
    EXPECT_FALSE(panel->IsActive());
}

TEST_F(ControlsTest, AnyControlMayEndTheWindowThatHoldsIt) {
    // Destroys the whole panel from within the callback of one
    // of its controls, as an answer that leaves the menu does.
    const auto end = [this](const auto&...) { panel->DestroyNow(); };
    const auto type = [](KeyCode last) {
        EXPECT_EQ(Driver::Click("Name"), "");
        Driver::Type("a");
        Driver::PressKey(last);
    };
    const struct {
        const char* name;
        std::function<void()> listen, play;
    } cases[] = {
        {"toggle", [&] { Find<Toggle>("Grid").m_OnChange.Add(end); },
         [] { EXPECT_EQ(Driver::Click("Grid"), ""); }},
        {"slider", [&] { Find<Slider>("Volume").m_OnChange.Add(end); },
         [] { EXPECT_EQ(Driver::Click("Volume"), ""); }},
        {"drop-down", [&] { Find<DropDown>("Place").m_OnChange.Add(end); },
         [] {
             EXPECT_EQ(Driver::Click("Place"), "");
             Driver::RunFrames();
             EXPECT_EQ(Driver::Click("Dropdown List/Item 1: Volcano"), "");
         }},
        {"typing", [&] { Find<TextField>("Name").m_OnChange.Add(end); }, [&] { type(KeyCode::Backspace); }},
        {"Return", [&] { Find<TextField>("Name").m_OnEndEdit.Add(end); }, [&] { type(KeyCode::Return); }},
        {"scroll bar", [&] { panel->FindChild("Languages/Bar")->Get<ScrollBar>()->m_OnMove.Add(end); },
         [&] {
             EXPECT_EQ(Driver::MoveOver("Languages/Bar"), "");
             Driver::Press();
             Driver::MoveTo({640, 10});
             Driver::Release();
         }},
    };
    for (const auto& c : cases) {
        c.listen();
        const Ref<SceneObject> ended = panel;
        c.play();
        Driver::RunFrames(3);
        EXPECT_FALSE(ended) << c.name;
        Open();
    }
}

TEST_F(ControlsTest, TheCheckFindsWhatAPlayerWouldStumbleOver) {
    EXPECT_EQ(CheckInterface(), std::vector<std::string>{});
    // A slider too low for a finger, a button wider than its row, a text field off the screen, and a text
    // longer than its line.
    Find<Element>("Volume").SetSize({300, 30});
    Find<Element>("Simulate").SetSize({400, 48});
    Find<Element>("Name").m_IgnoresLayout = true;
    Find<Element>("Name").SetPosition({-900, 0});
    Find<Label>("Title").SetText("a title that is far too long for its single line");
    Driver::RunFrames();
    std::string faults;
    for (const std::string& fault : CheckInterface()) faults += fault + "\n";
    for (const char* expected : {"Volume: is only 30 units high", "Simulate: sticks out of its row",
                                 "Title: 'a title that is far too long for its single line' is clipped",
                                 "Name: reaches off the screen", "Name/Area/Hint: 'Type a name' reaches off"})
        EXPECT_NE(faults.find(expected), std::string::npos) << expected << " in\n" << faults;
}
