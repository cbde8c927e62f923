/*
 * Tells whether the keys of an action are in use, and names them for the player. A query first
 * turns the stored key into the one to ask the engine for, which depends on fingers and on
 * Control, and then checks the main and the alternative key. The raw forms leave out the test of
 * where a mouse press began. Names come from a table of text ids, with fallbacks for codes that it
 * lacks. No result is stored, so a changed key takes effect at the next call.
 */
#include "input/Binding.h"

#include "engine/ui/PressOwner.h"
#include "foundation/Localize.h"
#include "input/GameInput.h"

using engine::KeyCode;

namespace {

// FormatKeyCodeForDisplay searches this table before it tries anything else, so an entry here
// takes precedence. A code without an entry still gets a number or the engine's name for it.
constexpr std::pair<KeyCode, const char*> KeyTexts[] = {
    {KeyCode::None, "KEY_NONE"},
    {KeyCode::Backspace, "KEY_BACKSPACE"},
    {KeyCode::Tab, "KEY_TAB"},
    {KeyCode::Clear, "KEY_CLEAR"},
    {KeyCode::Return, "KEY_RETURN"},
    {KeyCode::Pause, "KEY_PAUSE"},
    {KeyCode::Escape, "KEY_ESCAPE"},
    {KeyCode::Space, "KEY_SPACE"},
    {KeyCode::Quote, "KEY_QUOTE"},
    {KeyCode::Comma, "KEY_COMMA"},
    {KeyCode::Minus, "KEY_MINUS"},
    {KeyCode::Period, "KEY_PERIOD"},
    {KeyCode::Slash, "KEY_SLASH"},
    {KeyCode::Semicolon, "KEY_SEMICOLON"},
    {KeyCode::Equals, "KEY_EQUALS"},
    {KeyCode::LeftBracket, "KEY_LEFT_BRACKET"},
    {KeyCode::Backslash, "KEY_BACKSLASH"},
    {KeyCode::RightBracket, "KEY_RIGHT_BRACKET"},
    {KeyCode::BackQuote, "KEY_BACKQUOTE"},
    {KeyCode::Tilde, "KEY_TILDE"},  // most keyboards have another character on this key
    {KeyCode::Delete, "KEY_DELETE"},
    {KeyCode::KeypadPeriod, "KEY_KEYPAD_PERIOD"},
    {KeyCode::KeypadDivide, "KEY_KEYPAD_DIVIDE"},
    {KeyCode::KeypadMultiply, "KEY_KEYPAD_MULTIPLY"},
    {KeyCode::KeypadMinus, "KEY_KEYPAD_MINUS"},
    {KeyCode::KeypadPlus, "KEY_KEYPAD_PLUS"},
    {KeyCode::KeypadEnter, "KEY_KEYPAD_ENTER"},
    {KeyCode::KeypadEquals, "KEY_KEYPAD_EQUALS"},
    {KeyCode::UpArrow, "KEY_UP_ARROW"},
    {KeyCode::DownArrow, "KEY_DOWN_ARROW"},
    {KeyCode::RightArrow, "KEY_RIGHT_ARROW"},
    {KeyCode::LeftArrow, "KEY_LEFT_ARROW"},
    {KeyCode::Insert, "KEY_INSERT"},
    {KeyCode::Home, "KEY_HOME"},
    {KeyCode::End, "KEY_END"},
    {KeyCode::PageUp, "KEY_PAGE_UP"},
    {KeyCode::PageDown, "KEY_PAGE_DOWN"},
    {KeyCode::NumLock, "KEY_NUMLOCK"},
    {KeyCode::CapsLock, "KEY_CAPSLOCK"},
    {KeyCode::ScrollLock, "KEY_SCROLL_LOCK"},
    {KeyCode::RightShift, "KEY_RIGHT_SHIFT"},
    {KeyCode::LeftShift, "KEY_LEFT_SHIFT"},
    {KeyCode::RightControl, "KEY_RIGHT_CONTROL"},
    {KeyCode::LeftControl, "KEY_LEFT_CONTROL"},
    {KeyCode::RightAlt, "KEY_RIGHT_ALT"},
    {KeyCode::LeftAlt, "KEY_LEFT_ALT"},
    {KeyCode::RightCommand, "KEY_RIGHT_COMMAND"},
    {KeyCode::LeftCommand, "KEY_LEFT_COMMAND"},
    {KeyCode::LeftWindows, "KEY_LEFT_WINDOWS"},
    {KeyCode::RightWindows, "KEY_RIGHT_WINDOWS"},
    {KeyCode::Print, "KEY_PRINT"},
    {KeyCode::SysReq, "KEY_SYSREQ"},
    {KeyCode::Break, "KEY_BREAK"},
    {KeyCode::Menu, "KEY_MENU"},
    {KeyCode::Mouse0, "KEY_LEFT_MOUSE"},
    {KeyCode::Mouse1, "KEY_RIGHT_MOUSE"},
    {KeyCode::Mouse2, "KEY_CENTER_MOUSE"},
};

// While Control is held, the left mouse button acts as the right one.
KeyCode RemapForControl(KeyCode key) {
    // The argument is the key that an action is bound to, and the result is the key to ask for.
    // With Control held, an action on Mouse1 asks for Mouse0, while one on Mouse0 asks for None,
    // so that one click doesn't trigger both.
    if (!GameInput::ControlIsDown()) return key;
    if (key == KeyCode::Mouse0) return KeyCode::None;
    return key == KeyCode::Mouse1 ? KeyCode::Mouse0 : key;
}

// A finger counts as the left mouse button, but with that button's default action: it has to draw, even if
// the player has assigned something else to the button.
KeyCode RemapForFinger(KeyCode key, KeyCode defaultKey) {
    // If drawing has Mouse0 as its default and the player moves it to Mouse1, a finger still gives
    // Mouse0. If an action with the default Space is moved to Mouse0, a finger gives Space and so
    // doesn't trigger it.
    const bool isFirstButton = key == KeyCode::Mouse0 || defaultKey == KeyCode::Mouse0;
    return isFirstButton && engine::Input::IsFinger() ? defaultKey : key;
}

// Mouse buttons only count if they were pressed in the level, not on the interface.
bool IsActiveInLevel(KeyCode key, bool (*hasState)(KeyCode)) {
    // The state is tested first, so the owner is only looked up for a mouse button that is in this
    // state. Keyboard keys count without an owner.
    return hasState(key) &&
           (!GameInput::IsMouseButton(key) || engine::OwnerOf(key) == engine::PressOwner::Level);
}

// Puts each key between `quote`. Returns an empty text if no key is set.
std::string DescribeKeys(const Binding& binding, const std::string& quote) {
    // Both texts can be built in advance, because None has a text of its own; the lines below
    // leave it out. With a single quote as `quote`, the keys G and H become 'G' and 'H', which
    // UI_TWO_BINDINGS then combines.
    const std::string first = quote + binding.GetKeyBindingString() + quote;
    const std::string second = quote + binding.GetAltKeyBindingString() + quote;
    if (binding.m_KeyCode == KeyCode::None) return binding.m_AltKeyCode == KeyCode::None ? "" : second;
    return binding.m_AltKeyCode == KeyCode::None ? first : Localize::Get("UI_TWO_BINDINGS", first, second);
}

}  // namespace

// The given keys become both the current ones and the defaults, to which SetDefaultBindings
// returns.
Binding::Binding(BindingType type, std::string displayNameLocId, KeyCode keyCode, KeyCode altKeyCode)
    : m_BindingType(type),
      m_DisplayNameLocId(std::move(displayNameLocId)),
      m_KeyCode(keyCode),
      m_KeyCodeDefault(keyCode),
      m_AltKeyCode(altKeyCode),
      m_AltKeyCodeDefault(altKeyCode) {}

// Either key is enough. They are asked separately, so pressing one while the other is held counts
// as a new press.
bool Binding::JustPressed() const {
    return IsActiveInLevel(GetModifiedKeyCode(), engine::Input::WentDown) ||
           IsActiveInLevel(GetModifiedAltKeyCode(), engine::Input::WentDown);
}

bool Binding::JustPressedRaw() const {
    return engine::Input::WentDown(GetModifiedKeyCode()) || engine::Input::WentDown(GetModifiedAltKeyCode());
}

bool Binding::JustReleased() const {
    return IsActiveInLevel(GetModifiedKeyCode(), engine::Input::WentUp) ||
           IsActiveInLevel(GetModifiedAltKeyCode(), engine::Input::WentUp);
}

bool Binding::IsDown() const {
    return IsActiveInLevel(GetModifiedKeyCode(), engine::Input::IsHeld) ||
           IsActiveInLevel(GetModifiedAltKeyCode(), engine::Input::IsHeld);
}

// No owner is asked for, so a button that was pressed on the interface counts too. ProcessDrag
// relies on this to wait for the real release.
bool Binding::IsDownRaw() const {
    return engine::Input::IsHeld(GetModifiedKeyCode()) || engine::Input::IsHeld(GetModifiedAltKeyCode());
}

KeyCode Binding::GetModifiedKeyCode() const {
    // The finger has to come first. For a key moved from Mouse0 to Mouse1, a finger with Control
    // held gives Mouse0 and then None; in the reverse order the result would be Mouse0.
    return RemapForControl(RemapForFinger(m_KeyCode, m_KeyCodeDefault));
}

KeyCode Binding::GetModifiedAltKeyCode() const {
    return RemapForControl(RemapForFinger(m_AltKeyCode, m_AltKeyCodeDefault));
}

void Binding::SetDefaultBindings() {
    m_KeyCode = m_KeyCodeDefault;
    m_AltKeyCode = m_AltKeyCodeDefault;
}

std::string Binding::GetTooltipBindingString() const {
    return DescribeKeys(*this, "");
}

std::string Binding::GetTipsBindingString() const {
    const std::string names = DescribeKeys(*this, "'");
    // The text is empty if neither key is set. The tooltip form passes that on, while a tip needs
    // a word to show.
    return names.empty() ? Localize::Get("UI_UNBOUND") : names;
}

std::string Binding::FormatKeyCodeForDisplay(KeyCode keycode) {
    for (const auto& [key, text] : KeyTexts)
        if (key == keycode) return Localize::Get(text);
    const auto indexFrom = [&](KeyCode first) { return static_cast<int>(keycode) - static_cast<int>(first); };
    // Keypad0 plus 7 is shown with the number 7. This relies on the codes from Keypad0 up to
    // KeypadPeriod being the digits in order.
    if (keycode >= KeyCode::Keypad0 && keycode < KeyCode::KeypadPeriod)
        return Localize::Get("KEY_KEYPAD_NUMBER", std::to_string(indexFrom(KeyCode::Keypad0)));
    // The table already covers Mouse0 to Mouse2, so the first button to get here is Mouse3, which
    // is shown as 3 + 1 = 4.
    if (GameInput::IsMouseButton(keycode))
        return Localize::Get("KEY_MOUSE_NUMBER", std::to_string(indexFrom(KeyCode::Mouse0) + 1));
    // An edited profile can hold any number.
    const std::string_view name = engine::Input::NameOf(keycode);
    // A code that the engine has no name for is shown as its plain number, so the player still
    // sees that something is set.
    return name.empty() ? std::to_string(static_cast<int>(keycode)) : std::string(name);
}
