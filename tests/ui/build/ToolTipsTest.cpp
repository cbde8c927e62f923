#include "engine/platform/Screen.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Element.h"
#include "engine/ui/Label.h"
#include "input/Bindings.h"
#include "tests/ui/UiScene.h"
#include "ui/build/tooltips/ToolTip.h"
#include "ui/build/tooltips/ToolTipText.h"
#include "view/ScreenMessage.h"

using namespace engine;

// ToolTip, the box beside the pointer, and ScreenMessage, a line of text at the edge of the screen.
class ToolTips : public UiScene {
  protected:
    ToolTip& toolTip = *GameUI::m_Instance->m_ToolTip;
    ScreenMessage& line = *Show("templates/ui/screen_message").Get<ScreenMessage>();

    // The text of the line, and its opacity in tenths. Empty while the line is hidden.
    std::pair<std::string, int> Line() const {
        if (!line.IsActiveAndEnabled()) return {};
        return {line.m_Message->Text(), std::lround(line.Object().Get<CanvasGroup>()->m_Alpha * 10.0f)};
    }
};

// Texts usually end in a key, as in "Undo (Z)". The space before the parenthesis is removed as well, or
// whatever character is in its place.
TEST_F(ToolTips, ShowNothingFromTheFirstParenthesisOn) {
    const std::pair<const char*, const char*> cases[] = {
        {"Undo (Ctrl+Z)", "Undo"}, {"(x)", "(x)"},    {"a(b)", ""},
        {"Undo （Z）", "Undo"},    {"戻す(Z)", "戻"}, {"Undo", "Undo"},
    };
    for (const auto& [text, shown] : cases) {
        toolTip.Set(text);
        EXPECT_EQ(toolTip.m_Text->Text(), shown) << text;
    }
}

TEST_F(ToolTips, LingerAMomentAfterTheirSourceOrThePlayerLetsGo) {
    const auto staysFor = [&](double seconds) {
        Driver::RunSeconds(seconds);
        return toolTip.IsActiveAndEnabled();
    };
    Driver::Press();
    GameUI::ToolTipEnable("Car");
    GameUI::ToolTipDisable();
    EXPECT_TRUE(staysFor(1.4));
    toolTip.Enable();
    EXPECT_TRUE(staysFor(3.0));
    GameUI::ToolTipDisable();
    EXPECT_TRUE(staysFor(1.4));
    GameUI::ToolTipDisable();  // doesn't restart the 1.5 s
    EXPECT_FALSE(staysFor(0.2));

    toolTip.Enable();
    Driver::Release();
    EXPECT_TRUE(staysFor(1.4));
    EXPECT_FALSE(staysFor(0.2));

    // When its source asks for it in every frame, as under a resting mouse, the box must not blink.
    for (int frame = 0; frame < 120; frame++) {
        GameUI::ToolTipEnable("Max");
        Driver::RunFrames();
        ASSERT_TRUE(toolTip.IsActiveAndEnabled()) << frame;
    }
}

TEST_F(ToolTips, StayOnTheScreenFromTheirFirstFrame) {
    Screen::SetSize(1920, 1080);
    for (const Vector2 corner : {Vector2{1.0f, 1.0f}, Vector2{1919.0f, 1079.0f}}) {
        Driver::MoveTo(corner);
        GameUI::ToolTipEnable(corner.x > 1.0f ? "A school bus with all its children" : "Car");
        const auto box = toolTip.m_RectTransform->Corners();
        EXPECT_NEAR(corner.x > 1.0f ? 1920.0f - box[2].x : box[0].x, 0.0f, 0.01f);
        EXPECT_GE(box[0].y, 0.0f);
        EXPECT_LE(box[2].y, 1080.01f);
        EXPECT_GT(toolTip.m_RectTransform->Size().x, toolTip.m_Text->PreferredWidth());
    }
}

TEST_F(ToolTips, NameTheKeyThatDoesTheSame) {
    Bindings::Init();
    ToolTipText& source = SceneObject::Make("Source").Add<ToolTipText>();
    source.m_RawLocalizationKey = "UI_OK";
    EXPECT_EQ(source.GetText(), "OK");

    source.m_LocalizationKey = ToolTipLocalizationKey::TOOLTIP_UNDO;
    source.m_BindingType = BindingType::UNDO;
    Binding& binding = *Bindings::GetBinding(BindingType::UNDO);
    binding.ClearBindings();
    EXPECT_EQ(source.GetText(), "Undo ");
    binding.SetBindingKeyCode(LetterKey('U'));
    EXPECT_EQ(source.GetText(), "Undo (U)");
    source.m_BindingType = BindingType::SWAP_ROAD_TYPE;  // has no keys that could be shown
    EXPECT_EQ(source.GetText(), "");
}

TEST_F(ToolTips, AMessageCoversThePinnedTextAndFadesInItsLastSecond) {
    using Shown = std::pair<std::string, int>;
    line.ShowMessage("A", 3.0f);
    Driver::RunSeconds(1.0);
    line.PinMessage("P");
    Driver::RunSeconds(1.5);
    EXPECT_EQ(Line(), Shown("A", 5));
    Driver::RunSeconds(0.6);
    EXPECT_EQ(Line(), Shown("P", 10));

    line.ClearMessage();
    Driver::RunFrames();
    EXPECT_EQ(Line(), Shown());
    line.ShowMessage("B", 3.0f);
    Driver::RunSeconds(2.9);
    line.ShowMessage("Short", 1.0f);
    // A message of one second doesn't fade, or it would never be fully visible.
    Driver::RunSeconds(0.9);
    EXPECT_EQ(Line(), Shown("Short", 10));
    Driver::RunSeconds(0.2);
    EXPECT_EQ(Line(), Shown("P", 10));

    line.UnpinMessage();
    Driver::RunFrames();
    EXPECT_EQ(Line(), Shown());
}
