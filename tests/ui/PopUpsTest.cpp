#include "engine/content/Content.h"
#include "engine/core/Log.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/ScreenKeyboard.h"
#include "engine/ui/controls/TextField.h"
#include "engine/ui/controls/Toggle.h"
#include "input/Bindings.h"
#include "progress/Profile.h"
#include "tests/ui/UiScene.h"
#include "ui/menus/ActivePanels.h"
#include "ui/popups/Panel_PopUpInputField.h"
#include "ui/popups/Panel_PopUpMessage.h"
#include "ui/popups/Panel_PopUpTwoChoices.h"
#include "ui/popups/PopUpMessage.h"
#include "ui/popups/PopUpTwoChoices.h"
#include "ui/popups/PopUpWarning.h"
#include "ui/popups/PopupInputField.h"

using namespace engine;
using Names = std::vector<std::string>;

// The windows that tell or ask something. `heard` notes which answers have reached the code that asked.
class PopUps : public UiScene {
  protected:
    PopUps() { SetLogPrinted(false); }
    static std::string TakeWarning() {
        const std::vector<LogLine> lines = TakeLog();
        return lines.empty() ? "" : lines.back().text;
    }
    std::function<void()> Note(const char* what) {
        return [this, what] { heard.emplace_back(what); };
    }
    Names heard;
};

TEST_F(PopUps, TheLastOpenedPanelHasTheKeys) {
    EXPECT_TRUE(ActivePanels::None());
    PopUpMessage::Display("one", Note("ok"), Note("cancel"));
    PopUpWarning::Display("two");
    Driver::RunFrames();
    Driver::PressKey(KeyCode::Escape);
    EXPECT_FALSE(PopUpWarning::IsActive());
    EXPECT_TRUE(PopUpMessage::IsActive());
    EXPECT_TRUE(heard.empty());
    Driver::PressKey(KeyCode::Escape);
    EXPECT_EQ(heard, Names{"cancel"});
    EXPECT_TRUE(ActivePanels::None());

    // A panel that is added twice keeps its place below the others.
    SceneObject& a = SceneObject::Make("a");
    SceneObject& b = SceneObject::Make("b");
    for (SceneObject* panel : {&a, &b, &a}) ActivePanels::Add(*panel);
    EXPECT_TRUE(ActivePanels::IsTopPanel(b));
    ActivePanels::Remove(b);
    ActivePanels::Remove(b);
    EXPECT_TRUE(ActivePanels::IsTopPanel(a));
}

TEST_F(PopUps, MessagesCloseBeforeTheyAnswer) {
    // An answer may ask the next question, so the first window has to be closed by then.
    PopUpMessage::Display("first", [&] {
        EXPECT_FALSE(PopUpMessage::IsActive());
        PopUpMessage::DisplayOkOnly("second", Note("second"));
    });
    Driver::RunFrames();
    EXPECT_EQ(Driver::TextOf("PopUpMessage/Message"), "first");
    EXPECT_EQ(Driver::TextOf("PopUpMessage/OkButton"), "Yes");
    EXPECT_EQ(Driver::GetClickFailureReason("NeverShowAgainToggle"), "'NeverShowAgainToggle' is hidden");
    PopUpMessage::Display("refused", Note("refused"));
    EXPECT_EQ(TakeWarning(), "Tried to display popup message when popup is currently active");
    TakeSounds();
    EXPECT_EQ(Driver::Click("PopUpMessage/OkButton"), "");
    EXPECT_EQ(TakeSounds(), (Names{"ui_menu_accept", "ui_menubar_gen_on"}));
    Driver::RunFrames();
    EXPECT_EQ(Driver::TextOf("PopUpMessage/OkButton"), "OK");
    EXPECT_EQ(Driver::GetClickFailureReason("PopUpMessage/CancelButton"),
              "'PopUpMessage/CancelButton' is hidden");
    // A message that only has "OK" stays open on Escape.
    Driver::PressKey(KeyCode::Escape);
    EXPECT_TRUE(PopUpMessage::IsActive());

    // The button pulses, but the next message finds it at its own size.
    GameUI::m_Instance->m_PopUpMessage->PlayOkTween();
    const auto& ok = GameUI::m_Instance->m_PopUpMessage->m_OkButton->GetTransform();
    Driver::RunSeconds(0.45);
    EXPECT_GT(ok.LocalScale().x, 1.05f);
    EXPECT_EQ(Driver::Click("PopUpMessage/OkButton"), "");
    EXPECT_EQ(heard, Names{"second"});
    PopUpMessage::Display("at rest again", {});
    EXPECT_EQ(ok.LocalScale().x, 1.0f);
}

TEST_F(PopUps, TheAccentIsOnTheHarmlessAnswer) {
    const Panel_PopUpMessage& panel = *GameUI::m_Instance->m_PopUpMessage;
    const auto accented = [&] {
        const Color ok = panel.m_OkButton->Object().Get<Image>()->m_Color;
        const Color cancel = panel.m_CancelButton->Object().Get<Image>()->m_Color;
        Color accent;
        EXPECT_TRUE(FindStyleColor("accent", accent));
        EXPECT_NE(ok == accent, cancel == accent);
        return ok == accent ? "ok" : "cancel";
    };
    PopUpMessage::AskBeforeLoss("Tear it down?", Note("gone"));
    EXPECT_STREQ(accented(), "cancel");
    Driver::RunFrames();
    EXPECT_EQ(Driver::Click("PopUpMessage/OkButton"), "");
    EXPECT_EQ(heard, Names{"gone"});
    PopUpMessage::Display("Play on?", {});
    EXPECT_STREQ(accented(), "ok");
}

TEST_F(PopUps, EnterTakesTheHighlightedAnswerOfTheWindowOnTop) {
    PopUpWarning::Display("below");
    PopUpTwoChoices::Display("left or right?", "left", "right", Note("left"), Note("right"));
    PopUpMessage::AskBeforeLoss("Tear it down?", Note("gone"));
    Driver::RunFrames();
    Driver::PressKey(KeyCode::Return);
    EXPECT_FALSE(PopUpMessage::IsActive());
    EXPECT_TRUE(PopUpTwoChoices::IsActive());
    EXPECT_TRUE(heard.empty());
    Driver::PressKey(KeyCode::KeypadEnter);
    EXPECT_EQ(heard, Names{"left"});
    EXPECT_TRUE(PopUpWarning::IsActive());
    Driver::PressKey(KeyCode::Return);
    EXPECT_TRUE(ActivePanels::None());

    // The Enter that ends the typing of a name must not also answer the question that follows.
    PopupInputField::Display("name?", "mill",
                             [&](const std::string&) { PopUpMessage::Display("sure?", Note("sure")); });
    Driver::RunFrames();
    Driver::PressKey(KeyCode::Return);
    EXPECT_TRUE(PopUpMessage::IsActive());
    Driver::PressKey(KeyCode::Return);
    EXPECT_EQ(heard, (Names{"left", "sure"}));
}

TEST_F(PopUps, WhoeverHasTheKeysStandsInFront) {
    const std::pair<const char*, std::function<void()>> windows[] = {
        {"PopUpWarning/OkButton", [] { PopUpWarning::Display("careful"); }},
        {"PopUpInputField/OkButton", [] { PopupInputField::Display("name?", "mill", {}); }},
        {"PopUpMessage/OkButton", [] { PopUpMessage::Display("sure?", {}); }},
        {"PopUpTwoChoices/ChoiceA", [] { PopUpTwoChoices::Display("which?", "left", "right", {}, {}); }}};
    // Each of the four is the first to open once. The last one opened has to be in front, whatever the order.
    for (size_t first = 0; first < std::size(windows); first++) {
        for (size_t i = 0; i < std::size(windows); i++) {
            const auto& [button, open] = windows[(first + i) % std::size(windows)];
            open();
            Driver::RunFrames();
            EXPECT_EQ(Driver::GetClickFailureReason(button), "");
        }
        for (size_t i = 0; i < std::size(windows); i++) Driver::PressKey(KeyCode::Escape);
        EXPECT_TRUE(ActivePanels::None());
    }
}

TEST_F(PopUps, WhatAnAnswerRemembersIsNotForgottenOnClosing) {
    static constexpr auto Category = PopUpWarningCategory::OLDER_PHYSICS_ENGINE;
    // The answer stores that the question shall not come back; closing the window must not take that back.
    const auto remember = [] { Profile::m_NeverShowAgain.insert(Category); };
    PopUpTwoChoices::Display("Like it?", "yes", "no", remember, {}, Category);
    Driver::RunFrames();
    EXPECT_EQ(Driver::Click("PopUpTwoChoices/ChoiceA"), "");
    EXPECT_TRUE(Profile::m_NeverShowAgain.contains(Category));
}

TEST_F(PopUps, CategoriesAreRememberedWhenTheAnswerChanged) {
    const auto showAndClose = [](bool toggles) {
        PopUpWarning::Display("old bridge", PopUpWarningCategory::OLDER_PHYSICS_ENGINE);
        Driver::RunFrames();
        if (toggles) {
            EXPECT_EQ(Driver::Click("PopUpWarning/NeverShowAgainToggle"), "");
        }
        EXPECT_EQ(Driver::Click("PopUpWarning/OkButton"), "");
    };
    const struct {
        bool toggles, isStored;
    } steps[] = {{false, false}, {true, true}, {false, true}, {true, false}};
    for (const auto& step : steps) {
        showAndClose(step.toggles);
        EXPECT_EQ(Profile::m_NeverShowAgain.contains(PopUpWarningCategory::OLDER_PHYSICS_ENGINE),
                  step.isStored);
        // The profile is saved only when the switch was moved.
        const bool wasSaved = engine::DeleteFile(engine::PersistentPath("Profiles/DefaultProfile"));
        EXPECT_EQ(wasSaved, step.toggles);
    }
    PopUpWarning::DisplayAndLog("logged");
    EXPECT_EQ(TakeWarning(), "logged");
    PopUpWarning::UseCancelButtonInsteadOfOK();
    PopUpWarning::Display("refused");
    EXPECT_EQ(TakeWarning(), "Tried to display popup warning when popup is currently active");
    EXPECT_EQ(Driver::TextOf("PopUpWarning/Message"), "logged");
    Driver::RunFrames();
    EXPECT_EQ(Driver::Click("PopUpWarning/CancelButton"), "");
    EXPECT_FALSE(PopUpWarning::IsActive());
}

TEST_F(PopUps, ADoubleClickIsNoAnswer) {
    const auto click = [] {
        Driver::Press();
        Driver::Release();
    };
    PopUpMessage::Display("where?", {});
    Driver::RunFrames();
    EXPECT_EQ(Driver::MoveOver("PopUpMessage/OkButton"), "");
    // One click just before "sure?" opens and one just after:
    // a double click that wasn't meant for the new window.
    Driver::PressKey(KeyCode::Escape);
    click();
    PopUpMessage::Display("sure?", Note("ok"));
    click();
    EXPECT_TRUE(PopUpMessage::IsActive());
    EXPECT_TRUE(heard.empty());
    Driver::RunSeconds(0.5);
    click();
    EXPECT_EQ(heard, Names{"ok"});
}

TEST_F(PopUps, ChoicesAnswerBeforeTheyClose) {
    const auto ask = [&] {
        PopUpTwoChoices::Display("which?", "left", "right", Note("a"), {});
        Driver::RunFrames();
        TakeSounds();
    };
    ask();
    EXPECT_EQ(Driver::TextOf("PopUpTwoChoices/ChoiceA"), "left");
    Driver::PressKey(KeyCode::Escape);
    EXPECT_TRUE(heard.empty());
    EXPECT_TRUE(TakeSounds().empty());
    EXPECT_FALSE(PopUpTwoChoices::IsActive());
    ask();
    EXPECT_EQ(Driver::Click("ChoiceB"), "");
    EXPECT_EQ(TakeSounds(), Names{"ui_fail_play"});

    // m_ChoiceAShortcut holds only until the window closes.
    Bindings::Init();
    ask();
    GameUI::m_Instance->m_PopUpTwoChoices->m_ChoiceAShortcut = BindingType::START_SIM;
    Driver::PressKey(KeyCode::Space);
    EXPECT_EQ(heard, Names{"a"});
    ask();
    Driver::PressKey(KeyCode::Space);
    EXPECT_TRUE(PopUpTwoChoices::IsActive());

    // While the callback of an answer runs, the window still
    // counts as open, and a second question is refused.
    GameUI::m_Instance->m_PopUpTwoChoices->Close();
    PopUpTwoChoices::Display(
        "again?", "yes", "no", [&] { ask(); }, {}, PopUpWarningCategory::APP_STORE_RATE);
    Driver::RunFrames();
    EXPECT_EQ(Driver::Click("ChoiceA"), "");
    EXPECT_EQ(TakeWarning(), "Tried to display TwoChoices popup when another is currently active");
    EXPECT_FALSE(PopUpTwoChoices::IsActive());
}

TEST_F(PopUps, TheInputFieldAsksForOneLine) {
    const auto ask = [&] {
        PopupInputField::Display("name?", "", [this](const std::string& text) { heard.push_back(text); });
        Driver::RunFrames();
        TakeSounds();
    };
    const auto& panel = *GameUI::m_Instance->m_PopUpInputField;
    ask();
    // A blank name is refused with a sound, and the field keeps the focus. OK looks as if it wasn't there
    // yet.
    const auto isOkPale = [&] { return panel.m_OkButton->Object().Get<CanvasGroup>()->m_Alpha < 1.0f; };
    Driver::Type("   ");
    EXPECT_TRUE(isOkPale());
    EXPECT_EQ(Driver::Click("PopUpInputField/OkButton"), "");
    EXPECT_EQ(TakeSounds(), Names{"ui_error"});
    Driver::PressKey(KeyCode::Return);
    EXPECT_EQ(TakeSounds(), Names{"ui_error"});
    EXPECT_TRUE(PopupInputField::IsActive());
    EXPECT_TRUE(panel.m_InputField->HasFocus());
    Driver::PressKey(KeyCode::End);
    Driver::Type("Old Mill ");  // spaces at both ends are cut off
    EXPECT_FALSE(isOkPale());
    EXPECT_EQ(Driver::Click("PopUpInputField/OkButton"), "");
    EXPECT_EQ(heard, Names{"Old Mill"});
    EXPECT_TRUE(ActivePanels::None());

    // With m_FilterInputForFilenames, characters that a file name can't have vanish as they are typed, and
    // the caret keeps its place.
    ask();
    GameUI::m_Instance->m_PopUpInputField->m_FilterInputForFilenames = true;
    EXPECT_FALSE(panel.m_RemovedCharacters->Object().IsActive());
    Driver::Type("a/b");
    EXPECT_EQ(Driver::TextOf("PopUpInputField/RemovedCharacters"), "A name can't have “/” in it.");
    Driver::PressKey(KeyCode::LeftArrow);
    Driver::Type("/c");
    EXPECT_EQ(panel.m_InputField->Text(), "acb");
    PopupInputField::Display("refused", "", {});
    EXPECT_EQ(TakeWarning(), "Tried to display popup input field when popup is currently active");

    // Done and Cancel on a phone's keyboard answer like the buttons, and once each.
    panel.m_InputField->SetText("");
    ScreenKeyboard::Report(ScreenKeyboard::Result::Done);
    Driver::RunFrames(3);
    EXPECT_EQ(TakeSounds(), Names{"ui_error"});
    ScreenKeyboard::Report(ScreenKeyboard::Result::Cancelled);
    Driver::RunFrames(3);
    EXPECT_EQ(TakeSounds(), (Names{"ui_window_close", "ui_menu_cancel"}));
    EXPECT_EQ(heard.size(), 1u);

    // On a desktop, Escape cancels and both Enter keys accept.
    for (const KeyCode key : {KeyCode::Escape, KeyCode::Return, KeyCode::KeypadEnter}) {
        ask();
        Driver::Type(std::to_string(heard.size()));
        Driver::PressKey(key);
        EXPECT_FALSE(PopupInputField::IsActive());
    }
    EXPECT_EQ(heard, (Names{"Old Mill", "1", "2"}));
}

TEST_F(PopUps, AnAnswerMayEndTheWholeInterface) {
    // An answer may leave the menu or the game, and thereby destroy the window that is still calling it.
    const std::function<void()> end = [] { GameUI::m_Instance->Object().DestroyNow(); };
    const struct {
        const char* button;
        std::function<void()> ask;
    } cases[] = {
        {"PopUpMessage/OkButton", [&] { PopUpMessage::Display("quit?", end); }},
        {"PopUpTwoChoices/ChoiceA", [&] { PopUpTwoChoices::Display("quit?", "yes", "no", end, {}); }},
        {"PopUpInputField/OkButton",
         [&] { PopupInputField::Display("quit?", "yes", [&](auto&) { end(); }); }},
    };
    for (const auto& c : cases) {
        c.ask();
        Driver::RunFrames();
        EXPECT_EQ(Driver::Click(c.button), "");
        Driver::RunFrames();
        EXPECT_TRUE(ActivePanels::None()) << c.button;
        MakeFromTemplate("panels/game_ui");
        Driver::RunFrames();
    }
}
