/*
 * Builds small widgets by hand below the interface's root, wires up their fields, and drives them
 * with the pointer, the wheel and frames. The fixture has stopped the game's time, so a widget
 * that waits, such as the one that disables a text field, has to count its delay without it.
 * Objects are found by the names given to them here.
 */
#include "engine/content/Content.h"
#include "engine/core/Log.h"
#include "engine/platform/Screen.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/Slider.h"
#include "engine/ui/controls/TextField.h"
#include "tests/ui/UiScene.h"
#include "ui/widgets/InputFieldFixer.h"
#include "ui/widgets/KeepOffsetFromTarget.h"
#include "ui/widgets/PanelAspectRatioFitter.h"
#include "ui/widgets/Panel_TabButton.h"
#include "ui/widgets/SliderValueToText.h"
#include "ui/widgets/TwoStateButton.h"

using namespace engine;

// The small widgets that the game's panels are made of, each built by hand here.
class Widgets : public UiScene {
  protected:
    // The Element comes with the object because the tests place and measure objects through it.
    // Without a parent the object hangs below the interface's root, where clicks by name can find
    // it.
    SceneObject& Make(const char* name, SceneObject& parent = GameUI::m_Instance->Object()) {
        SceneObject& object = SceneObject::Make(name, &parent);
        object.Add<Element>();
        return object;
    }
};

TEST_F(Widgets, TwoStateButtonsShowTheirStateAndDim) {
    SceneObject& object = Make("button");
    // Hidden before the button is added, so that TurnOn meets a button that has never been shown.
    object.SetActive(false);
    Image& image = object.Add<Image>();
    TwoStateButton& button = object.Add<TwoStateButton>();
    button.m_Image = &image;
    button.m_SpriteOff = Picture::Load("symbols/play");
    button.m_SpriteOn = Picture::Load("symbols/pause");
    // A state that is set while the button is hidden shows as soon as the button does.
    button.TurnOn();
    // IsOn answers false until the button is shown, so a state just set on a hidden button can't
    // be read back yet.
    EXPECT_FALSE(button.IsOn());
    EXPECT_FALSE(image.m_Picture);
    object.SetActive(true);
    EXPECT_TRUE(button.IsOn());
    EXPECT_EQ(image.m_Picture, button.m_SpriteOn);
    button.Toggle();
    EXPECT_TRUE(button.IsOff());
    EXPECT_EQ(image.m_Picture, button.m_SpriteOff);
    int presses = 0;
    button.m_PointerDownEvent.Add([&] { presses++; });
    EXPECT_EQ(Driver::Click("button"), "");
    EXPECT_EQ(presses, 1);

    // Ducking dims a button, and needs a m_DuckImage. Two calls are undone by one.
    button.Duck();
    EXPECT_FALSE(button.IsDucked());
    button.m_DuckImage = &Make("duck", object).Add<Image>();
    // Hidden first, so that the check below proves that Duck itself shows the image.
    button.m_DuckImage->Object().SetActive(false);
    button.Duck();
    button.Duck();
    EXPECT_TRUE(button.IsDucked());
    EXPECT_TRUE(button.m_DuckImage->Object().IsActive());
    // Two calls give 0.5 and not 0.25: dimming doesn't add up, which is why a single UnDuck is
    // enough.
    EXPECT_EQ(image.m_Color.a, 0.5f);
    button.UnDuck();
    EXPECT_EQ(image.m_Color.a, 1.0f);
}

TEST_F(Widgets, TabsTakeTheColorsOfTheirState) {
    const GameUI& hub = *GameUI::m_Instance;
    SceneObject& object = Make("tab");
    Panel_TabButton& tab = object.Add<Panel_TabButton>();
    tab.m_Background = &object.Add<Image>();
    tab.m_Text = &object.Add<Label>();
    tab.m_Separator = &Make("separator", object);
    tab.SetSelected(false);
    EXPECT_EQ(Driver::MoveOver("tab"), "");
    EXPECT_EQ(tab.m_Background->m_Color, hub.m_TabHoverColor);
    Driver::MoveTo({1, 1});
    EXPECT_EQ(tab.m_Background->m_Color, hub.m_TabDefaultColor);
    tab.SetSelected(true);
    // Being selected outranks hovering: the color stays the selected one with the pointer on the
    // tab.
    EXPECT_EQ(Driver::MoveOver("tab"), "");
    EXPECT_EQ(tab.m_Background->m_Color, hub.m_TabSelectedColor);
    EXPECT_EQ(tab.m_Text->m_Color, hub.m_YellowTextColor);
    EXPECT_FALSE(tab.m_Separator->IsActive());
}

TEST_F(Widgets, OnlyAButtonThatCanBePressedHasTheAccent) {
    SceneObject& object = *MakeFromTemplate("templates/ui/button_accent", &GameUI::m_Instance->Object());
    const Image& plate = *object.Get<Image>();
    // Read before the button is disabled, so the test holds for whatever color the template has.
    const Color accent = plate.m_Color;
    object.Get<Button>()->m_IsInteractable = false;
    Driver::RunFrames();
    EXPECT_NE(plate.m_Color, accent);
    object.Get<Button>()->m_IsInteractable = true;
    Driver::RunFrames();
    EXPECT_EQ(plate.m_Color, accent);
}

TEST_F(Widgets, SmallHelpersFollowScreenWheelAndTarget) {
    SceneObject& panel = Make("panel");
    panel.Add<PanelAspectRatioFitter>().m_Transform = &panel;
    // Panels shrink on nearly square screens and grow on wide ones.
    const struct {
        int width, height;
        float scale;
    } screens[] = {{1300, 1000, 1.0f}, {1200, 1000, 0.9f}, {1550, 1000, 1.0f}, {1600, 1000, 1.2f}};
    // The ratios 1.3 and 1.55 leave the scale at 1, while 1.2 gives 0.9 and 1.6 gives 1.2.
    for (const auto& screen : screens) {
        Screen::SetSize(screen.width, screen.height);
        Driver::RunFrames();
        EXPECT_EQ(panel.transform.LocalScale().x, screen.scale) << screen.width;
    }
    Screen::SetSize(1280, 720);  // the size that every test starts with

    // KeepOffsetFromTarget keeps the distance that it had at first.
    SceneObject& follower = Make("follower");
    follower.Add<KeepOffsetFromTarget>([&](KeepOffsetFromTarget& keep) {
        keep.target = &panel;
        keep.autoInitializeOffset = true;
    });
    // Has to happen before the first frame, in which the offset is measured: (30, 0) from a panel
    // at the origin. With the panel at (100, 50) the follower then stands at (130, 50).
    follower.Get<Element>()->SetPosition({30, 0});
    Driver::RunFrames();
    panel.Get<Element>()->SetPosition({100, 50});
    Driver::RunFrames();
    EXPECT_EQ(follower.Get<Element>()->Position(), Vector2(130, 50));

    // InputFieldFixer disables a text field while the wheel turns and for half a second after that.
    TextField& text = Make("text").Add<TextField>();
    text.Object().Add<InputFieldFixer>();
    Driver::RunFrames();
    Input::ReportWheel(1.0f);
    Driver::RunFrames();
    EXPECT_FALSE(text.IsEnabled());
    // 0.4 seconds are still within the half second; the 0.2 that follow make 0.6 and pass it.
    Driver::RunSeconds(0.4);
    EXPECT_FALSE(text.IsEnabled());
    Driver::RunSeconds(0.2);
    EXPECT_TRUE(text.IsEnabled());

    SceneObject& value = Make("value");
    value.Add<Label>();
    Slider& slider = Make("slider").Add<Slider>();
    slider.SetLimits(0.0f, 100.0f);
    // At most two decimals, and no zeros at the end.
    for (const auto& [number, shown] :
         {std::pair(0.5f, "0.5"), {1.0f, "1"}, {12.345f, "12.35"}, {0.125f, "0.12"}}) {
        // 12.345f is stored as slightly more than 12.345 and so rounds up to 12.35, while 0.125 is
        // stored exactly, and the tie goes to the even digit: 0.12.
        slider.SetValue(number);
        value.Add<SliderValueToText>().SetText(slider);
        EXPECT_EQ(value.Get<Label>()->Text(), shown);
    }
}
