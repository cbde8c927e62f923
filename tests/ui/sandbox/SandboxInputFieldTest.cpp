#include "ui/sandbox/fields/SandboxInputField.h"

#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/TextField.h"
#include "level/SandboxItem.h"
#include "level/editor/SandboxSelectionSet.h"
#include "tests/ui/UiScene.h"
#include "ui/sandbox/fields/SandboxInputFields.h"

using namespace engine;
using Format = SandboxInputFieldFormat;

// SandboxInputField, the number with two buttons that the editor's panels consist of.
// `heard` notes the callbacks.
class NumericField : public UiScene {
  protected:
    NumericField() {
        field.m_Format = Format::WIDTH;
        field.SetCallbacks([this](SceneObject* object, float delta) { Note("add ", object, delta); },
                           [this](SceneObject* object, float value) { Note("set ", object, value); },
                           [this](SceneObject* object) { Note("restore ", object, 0.0f); });
        SandboxSelectionSet::SelectItem(&field.Object().Add<SandboxItem>());
    }
    void Note(const char* what, const SceneObject* object, float value) {
        EXPECT_EQ(object, &field.Object());
        char number[32];
        std::snprintf(number, sizeof number, "%g ", value);
        heard += std::string(what) + number;
    }
    std::string Take() { return std::exchange(heard, ""); }

    SandboxInputField& field = *Show("panels/numeric_field").Get<SandboxInputField>();
    std::string heard;
};

TEST_F(NumericField, TypedNumbersAreReadTheWayPlayersWriteThem) {
    // "set" passes a number on, "restore" says that the text is none.
    const struct {
        Format format;
        const char* typed;
        const char* heard;
    } cases[] = {
        {Format::POSX, "12.5 m", "set 12.5 "},
        {Format::POSX, "1,5", "set 1.5 "},
        {Format::POSX, "1.2.3", "set 1.23 "},
        {Format::POSX, "1.2.3.4", "restore 0 "},
        {Format::POSX, "", "set 0 "},
        {Format::ROT, "-30°", "set -30 "},
        {Format::BUDGET, "$1,500", "set 1500 "},
        {Format::SPEED, "nan", "restore 0 "},
        {Format::SPEED, "1e30", "set 1e+08 "},
        {Format::WEIGHT, "4.0 Wu", "set 4 "},
        {Format::SCALE, "abc", "restore 0 "},
    };
    for (const auto& c : cases) {
        field.m_Format = c.format;
        EXPECT_EQ(Driver::Click("NumericField/InputField"), "");
        EXPECT_TRUE(SandboxInputFields::InputFieldHasFocus());
        Driver::PressKey(KeyCode::Delete);
        Driver::Type(c.typed);
        Driver::PressKey(KeyCode::Return);
        EXPECT_EQ(Take(), c.heard) << c.typed;
    }
    EXPECT_FALSE(SandboxInputFields::InputFieldHasFocus());
}

TEST_F(NumericField, ButtonsStepAndRunWhileHeld) {
    EXPECT_EQ(Driver::Click("ButtonIncrease"), "");
    EXPECT_EQ(Driver::Click("ButtonDecrease"), "");
    EXPECT_EQ(Take(), "add 0.5 add -0.5 ");

    EXPECT_EQ(Driver::MoveOver("ButtonIncrease"), "");
    Driver::Press();
    Driver::RunFrames(16);
    EXPECT_EQ(Take(), "");
    // The first repeat comes 0.3 s after the press, another one at once, and then one for each 0.05 s.
    Driver::RunFrames(3);
    EXPECT_EQ(Take(), "add 0.5 add 0.5 ");
    Driver::RunFrames(30);
    // "add 0.5 " has 8 letters, and half a second has 10 steps
    EXPECT_NEAR(static_cast<double>(Take().size()) / 8.0, 10.0, 1.0);
    Driver::Release();
    EXPECT_EQ(Take(), "add 0.5 ");

    // With Control held, the release isn't that of the primary button. It still has to end the repeats.
    Driver::Press();
    Input::ReportKey(KeyCode::LeftControl, true);
    Driver::RunFrames();
    Driver::Release();
    Input::ReportKey(KeyCode::LeftControl, false);
    Take();
    Driver::RunSeconds(0.5);
    EXPECT_EQ(Take(), "");

    // The click that opens the panel may be released on one of its buttons. That is no step.
    field.Object().SetActive(false);
    Driver::Press();
    field.Object().SetActive(true);
    Driver::Release();
    EXPECT_EQ(Driver::Click("ButtonIncrease"), "");
    EXPECT_EQ(Take(), "add 0.5 ");
    field.OnIncrease();
    // Without a selected object or callbacks, nothing happens.
    SandboxSelectionSet::m_Items.clear();
    field.SetCallbacks({}, {}, {});
    EXPECT_EQ(Driver::Click("ButtonIncrease"), "");
    field.OnEndEdit();
    EXPECT_EQ(Take(), "add 0.5 ");
}

TEST_F(NumericField, ItsCallbacksMayDestroyIt) {
    for (const bool isHeld : {false, true}) {
        SandboxInputField& brief = *Show("panels/numeric_field").Get<SandboxInputField>();
        const Ref<SandboxInputField> ref = &brief;
        field.Object().SetActive(false);
        brief.SetCallbacks([&](SceneObject*, float) { brief.Object().DestroyNow(); }, {}, {});
        EXPECT_EQ(Driver::MoveOver("ButtonIncrease"), "");
        Driver::RunSeconds(0.6);  // sooner, the press would belong to the field before
        Driver::Press();
        if (isHeld) Driver::RunSeconds(0.5);
        EXPECT_EQ(!ref, isHeld);
        Driver::Release();
        EXPECT_FALSE(ref);
    }
}
