/*
 * Turns what SDL reports for a key or a mouse button into a KeyCode. For a key, the printed
 * character is tried first. Only if that fails does the place on the keyboard decide, through a
 * table of scancode ranges. Mouse buttons are brought into the game's order, and Input then
 * supplies their code. Nothing is remembered between calls.
 */
#include "engine/platform/KeyMap.h"

#include <SDL_events.h>
#include <SDL_keyboard.h>

#include <algorithm>

namespace engine {
namespace {

#ifdef __APPLE__
constexpr KeyCode LeftSystemKey = KeyCode::LeftCommand, RightSystemKey = KeyCode::RightCommand;
#else
constexpr KeyCode LeftSystemKey = KeyCode::LeftWindows, RightSystemKey = KeyCode::RightWindows;
#endif

// Some neighbouring scancodes of SDL, and the key of the first. Their keys are neighbours, too.
struct Row {
    SDL_Scancode first;
    // A row must not run across a gap in either numbering. SDL's F13 doesn't follow its F12, so
    // the function keys need two rows. SDL also puts the keypad's 0 after the 9, so that key has a
    // row of its own.
    int count;
    KeyCode key;
};

// The keypad, and keys that print nothing. These are the same on every keyboard.
constexpr Row Rows[] = {
    {SDL_SCANCODE_F1, 12, KeyCode::F1},
    {SDL_SCANCODE_F13, 3, static_cast<KeyCode>(static_cast<int>(KeyCode::F1) + 12)},
    {SDL_SCANCODE_KP_1, 9, static_cast<KeyCode>(static_cast<int>(KeyCode::Keypad0) + 1)},
    {SDL_SCANCODE_KP_0, 1, KeyCode::Keypad0},
    {SDL_SCANCODE_KP_PERIOD, 1, KeyCode::KeypadPeriod},
    {SDL_SCANCODE_KP_DIVIDE, 1, KeyCode::KeypadDivide},
    {SDL_SCANCODE_KP_MULTIPLY, 1, KeyCode::KeypadMultiply},
    {SDL_SCANCODE_KP_MINUS, 1, KeyCode::KeypadMinus},
    {SDL_SCANCODE_KP_PLUS, 1, KeyCode::KeypadPlus},
    {SDL_SCANCODE_KP_ENTER, 1, KeyCode::KeypadEnter},
    {SDL_SCANCODE_KP_EQUALS, 1, KeyCode::KeypadEquals},
    {SDL_SCANCODE_UP, 1, KeyCode::UpArrow},
    {SDL_SCANCODE_DOWN, 1, KeyCode::DownArrow},
    {SDL_SCANCODE_RIGHT, 1, KeyCode::RightArrow},
    {SDL_SCANCODE_LEFT, 1, KeyCode::LeftArrow},
    {SDL_SCANCODE_INSERT, 1, KeyCode::Insert},
    {SDL_SCANCODE_HOME, 1, KeyCode::Home},
    {SDL_SCANCODE_END, 1, KeyCode::End},
    {SDL_SCANCODE_PAGEUP, 1, KeyCode::PageUp},
    {SDL_SCANCODE_PAGEDOWN, 1, KeyCode::PageDown},
    {SDL_SCANCODE_NUMLOCKCLEAR, 1, KeyCode::NumLock},
    {SDL_SCANCODE_CAPSLOCK, 1, KeyCode::CapsLock},
    {SDL_SCANCODE_SCROLLLOCK, 1, KeyCode::ScrollLock},
    {SDL_SCANCODE_RSHIFT, 1, KeyCode::RightShift},
    {SDL_SCANCODE_LSHIFT, 1, KeyCode::LeftShift},
    {SDL_SCANCODE_RCTRL, 1, KeyCode::RightControl},
    {SDL_SCANCODE_LCTRL, 1, KeyCode::LeftControl},
    {SDL_SCANCODE_RALT, 1, KeyCode::RightAlt},
    {SDL_SCANCODE_LALT, 1, KeyCode::LeftAlt},
    {SDL_SCANCODE_RGUI, 1, RightSystemKey},
    {SDL_SCANCODE_LGUI, 1, LeftSystemKey},
    {SDL_SCANCODE_MODE, 1, KeyCode::AltGr},
    {SDL_SCANCODE_CLEAR, 1, KeyCode::Clear},
    {SDL_SCANCODE_PRINTSCREEN, 1, KeyCode::Print},
    {SDL_SCANCODE_SYSREQ, 1, KeyCode::SysReq},
    {SDL_SCANCODE_PAUSE, 1, KeyCode::Pause},
    {SDL_SCANCODE_APPLICATION, 1, KeyCode::Menu},
    {SDL_SCANCODE_MENU, 1, KeyCode::Menu},
    {SDL_SCANCODE_AC_BACK, 1, KeyCode::Escape},  // the phone's back key
    // Keys that print something. These lines are used if KeyCode lacks the character on the player's
    // keyboard.
    {SDL_SCANCODE_A, 26, KeyCode::A},
    {SDL_SCANCODE_1, 9, static_cast<KeyCode>(static_cast<int>(KeyCode::Alpha0) + 1)},
    {SDL_SCANCODE_0, 1, KeyCode::Alpha0},
    {SDL_SCANCODE_MINUS, 1, KeyCode::Minus},
    {SDL_SCANCODE_EQUALS, 1, KeyCode::Equals},
    {SDL_SCANCODE_LEFTBRACKET, 1, KeyCode::LeftBracket},
    {SDL_SCANCODE_RIGHTBRACKET, 1, KeyCode::RightBracket},
    {SDL_SCANCODE_BACKSLASH, 1, KeyCode::Backslash},
    {SDL_SCANCODE_NONUSHASH, 1, KeyCode::Backslash},
    {SDL_SCANCODE_SEMICOLON, 1, KeyCode::Semicolon},
    {SDL_SCANCODE_APOSTROPHE, 1, KeyCode::Quote},
    {SDL_SCANCODE_GRAVE, 1, KeyCode::BackQuote},
    {SDL_SCANCODE_COMMA, 1, KeyCode::Comma},
    {SDL_SCANCODE_PERIOD, 1, KeyCode::Period},
    {SDL_SCANCODE_SLASH, 1, KeyCode::Slash},
};

}  // namespace

// On a French keyboard, the key right of Tab has SDL_SCANCODE_Q but prints an a, so sym is 97 and
// the result is KeyCode::A. On a German one, the key right of P prints ü. Its code 252 is too
// large, so SDL_SCANCODE_LEFTBRACKET leads to KeyCode::LeftBracket.
KeyCode KeyOf(const SDL_Keysym& key) {
    // Below 128, both SDL and KeyCode use the character's code.
    const auto printed = static_cast<KeyCode>(key.sym);
    const auto& keys = Input::AllKeys();
    // Return, Tab, Space, Backspace and Delete have no row below, so only this line can find them.
    // Arrows and other keys without a character have a sym far above 127, because SDL sets a high
    // bit in it. The search relies on the ascending order of AllKeys().
    if (key.sym > 0 && key.sym < 128 && std::binary_search(keys.begin(), keys.end(), printed)) return printed;
    // For example, F14 is one after the first scancode of the row for F13, so 294 + 1 gives 295.
    for (const Row& row : Rows)
        if (key.scancode >= row.first && key.scancode < row.first + row.count)
            return static_cast<KeyCode>(static_cast<int>(row.key) + key.scancode - row.first);
    return KeyCode::None;
}

KeyCode MouseButtonOf(uint8_t button) {
    // SDL has the middle button before the right one, the game after it.
    constexpr int Order[] = {SDL_BUTTON_LEFT, SDL_BUTTON_RIGHT, SDL_BUTTON_MIDDLE};
    const auto* found = std::find(std::begin(Order), std::end(Order), button);
    // Left, right and middle become 0, 1 and 2. The side buttons keep SDL's order after them: 4
    // becomes 3, and 5 becomes 4.
    const auto index = found == std::end(Order) ? button - 1 : found - std::begin(Order);
    return Input::MouseKey(static_cast<int>(index));
}

}  // namespace engine
