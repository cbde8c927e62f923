/*
 * Checks which keys belong to which actions, how conflicting keys are resolved, how keys are shown
 * as text, and what GameInput answers while keys are held. The bindings are static state shared by
 * the tests, so those that rely on the defaults in the first part call Bindings::Init() before
 * anything else. Held keys go in through Input::ReportKey, then frames run, and only then is
 * GameInput asked about an action or a button. The last two tests need an open level, because
 * there the answer also depends on the interface and on the game state.
 */
#include "input/Bindings.h"

#include "engine/core/EnumNames.h"
#include "foundation/Localize.h"
#include "input/GameInput.h"
#include "tests/game/Game.h"

using namespace engine;
using enum BindingType;

namespace {

TEST(Bindings, TheFirstActionOnAKeyIsFoundByIt) {
    Bindings::Init();
    // Collects names instead of counting, so that a failure shows which action gained or lost its
    // binding. A space follows each name, which is why the expected text ends with one.
    std::string withoutKey;
    for (const std::string_view action : EnumMemberNames<BindingType>)
        if (!action.empty() && !Bindings::GetBinding(*EnumFromName<BindingType>(action)))
            withoutKey += std::string(action) + " ";
    EXPECT_EQ(withoutKey,
              "NONE PAN_USING_MOUSE SELECT_REINFORCED_ROAD SWAP_ROAD_TYPE INPUT_FIELD_SPEEDUP_2X "
              "INPUT_FIELD_SPEEDUP_5X INPUT_FIELD_SPEEDUP_10X ");
    EXPECT_EQ(Bindings::GetBindingUsingKey(KeyCode(304))->m_BindingType, MOVE_JOINT);
    EXPECT_FALSE(Bindings::GetBindingUsingKey(KeyCode(257)));
    // SWAP_ROAD_TYPE is in the list above, so this asks about an action without a binding. It has
    // to count as not held.
    EXPECT_FALSE(GameInput::IsDown(SWAP_ROAD_TYPE));
}

TEST(Bindings, NewerActionsGiveWay) {
    Bindings::Init();
    // These are references into the table, so the expectations below see what
    // CheckForSpecialDuplicates changes.
    Binding &view = *Bindings::GetBinding(CYCLE_SIM_VIEW), &zoom = *Bindings::GetBinding(ZOOM_IN);
    Bindings::CheckForSpecialDuplicates();
    for (const Binding& binding : Bindings::m_Bindings)
        EXPECT_EQ(binding.m_KeyCode, binding.m_KeyCodeDefault);

    // Two conflicts at once. The view loses the P it has just been given, while the grid keeps
    // KeypadPlus and zooming gives it up. So the latest assignment doesn't decide who wins.
    view.SetBindingKeyCode(LetterKey('P'));
    Bindings::GetBinding(GRID)->SetBindingAltKeyCode(KeyCode::KeypadPlus);
    Bindings::CheckForSpecialDuplicates();
    EXPECT_EQ(view.m_KeyCode, KeyCode::None);
    EXPECT_EQ(std::pair(zoom.m_KeyCode, zoom.m_AltKeyCode), std::pair(KeyCode::Equals, KeyCode::None));
    EXPECT_TRUE(Bindings::GetBinding(GRID)->Contains(KeyCode::KeypadPlus));
}

TEST(Bindings, KeysHaveNames) {
    // A code without a name, such as -5, is shown as its number.
    const std::pair<int, const char*> names[] = {{0, "None"},         {49, "1"},         {97, "A"},
                                                 {126, "Tilde"},      {256, "Keypad 0"}, {292, "F11"},
                                                 {304, "Left Shift"}, {326, "Mouse 4"},  {-5, "-5"}};
    for (const auto& [code, name] : names) EXPECT_EQ(Binding::FormatKeyCodeForDisplay(KeyCode(code)), name);

    Binding binding(UNDO, "BINDING_UNDO", LetterKey('D'), KeyCode::Delete);
    EXPECT_EQ(binding.GetTooltipBindingString(), "D or Delete");
    // Removes only the main key, so "D or Delete" shrinks to Delete. ClearBindings below removes
    // the alternative too.
    binding.ClearKeyBinding();
    EXPECT_EQ(binding.GetTipsBindingString(), "'Delete'");
    binding.ClearBindings();
    EXPECT_EQ(binding.GetTooltipBindingString(), "");
    EXPECT_EQ(binding.GetTipsBindingString(), Localize::Get("UI_UNBOUND"));
}

TEST(GameInput, ControlTurnsTheLeftButtonIntoTheRightOne) {
    using enum KeyCode;
    Bindings::Init();
    // Position i in a string stands for button i, and a dot means that nothing is expected. With
    // LeftControl and Mouse0, ".r." demands button 1 and SELECT_INTERRUPT, but neither button 0
    // nor DRAW_BUILD_PAN. The two strings differ where a button is reported without its action, or
    // the action without the button.
    const struct {
        std::vector<KeyCode> held;
        std::string buttons, actions;  // left, right, middle
    } cases[] = {{{Mouse0}, "l..", "l.."},
                 {{LeftControl, Mouse0}, ".r.", ".r."},
                 {{RightControl, Mouse1}, ".r.", "..."},
                 {{LeftControl, Mouse2}, "...", "..m"},
                 {{LeftControl, AltGr, Mouse0}, "l..", "l.."}};
    for (const auto& [held, buttons, actions] : cases) {
        // Releases the keys of the previous case, which would otherwise mix with this one.
        Input::Reset();
        for (const KeyCode key : held) Input::ReportKey(key, true);
        Driver::RunFrames();
        for (int i = 0; i < 3; i++) {
            EXPECT_EQ(GameInput::GetMouseButtonDown(i), buttons[i] != '.') << buttons << i;
            EXPECT_EQ(GameInput::JustPressed(std::array{DRAW_BUILD_PAN, SELECT_INTERRUPT, PAN_WITH_MOUSE}[i]),
                      actions[i] != '.')
                << actions << i;
        }
    }
}

TEST_F(Game, AClickOnTheInterfaceIsNoClickIntoTheLevel) {
    OpenLevel("FirstBridge");
    ASSERT_EQ(Driver::MoveOver("TopBar/SimButton"), "");
    Driver::Press();
    EXPECT_FALSE(GameInput::JustPressed(DRAW_BUILD_PAN));
    // The raw query ignores that the pointer is over a button, which shows that the press itself
    // did arrive.
    EXPECT_TRUE(GameInput::JustPressedRaw(DRAW_BUILD_PAN));
}

TEST_F(Game, AKeyThatThePlayerHasGivenToAnotherActionDoesOnlyThat) {
    OpenLevel("FirstBridge");
    Bindings::GetBinding(QUICKSAVE)->SetBindingKeyCode(LetterKey('Q'));
    // Q now belongs to two actions. In the editor it saves, and in build mode it still rotates the
    // clipboard.
    for (const GameState state : {GameState::SANDBOX, GameState::BUILD}) {
        GoTo(state);
        Input::ReportKey(LetterKey('Q'), true);
        Driver::RunFrames();
        const bool isEditor = state == GameState::SANDBOX;
        EXPECT_EQ(GameInput::JustPressed(QUICKSAVE), isEditor);
        EXPECT_EQ(GameInput::IsDown(ROTATE_CLIPBOARD_LEFT), !isEditor);
        Input::ReportKey(LetterKey('Q'), false);
        Driver::RunFrames();
        Input::ReportKey(LetterKey('E'), true);
        Driver::RunFrames();
        EXPECT_TRUE(GameInput::IsDown(ROTATE_CLIPBOARD_RIGHT)) << "nobody else wants it";
        Input::ReportKey(LetterKey('E'), false);
        Driver::RunFrames();
    }
}

}  // namespace
