#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Vector2.h"

namespace engine {

// The numbers are stored in players' profiles. Those of printing keys are their characters.
enum class KeyCode : int {
    None = 0,
    Backspace = 8,
    Tab = 9,
    Clear = 12,
    Return = 13,
    Pause = 19,
    Escape = 27,
    Space = 32,
    Quote = 39,
    Comma = 44,
    Minus = 45,
    Period = 46,
    Slash = 47,
    Alpha0 = 48,
    Semicolon = 59,
    Equals = 61,
    LeftBracket = 91,
    Backslash = 92,
    RightBracket = 93,
    BackQuote = 96,
    A = 97,
    Z = 122,
    Tilde = 126,
    Delete = 127,
    Keypad0 = 256,
    KeypadPeriod = 266,
    KeypadDivide = 267,
    KeypadMultiply = 268,
    KeypadMinus = 269,
    KeypadPlus = 270,
    KeypadEnter = 271,
    KeypadEquals = 272,
    UpArrow = 273,
    DownArrow = 274,
    RightArrow = 275,
    LeftArrow = 276,
    Insert = 277,
    Home = 278,
    End = 279,
    PageUp = 280,
    PageDown = 281,
    F1 = 282,
    F15 = 296,
    NumLock = 300,
    CapsLock = 301,
    ScrollLock = 302,
    RightShift = 303,
    LeftShift = 304,
    RightControl = 305,
    LeftControl = 306,
    RightAlt = 307,
    LeftAlt = 308,
    RightCommand = 309,
    LeftCommand = 310,
    LeftWindows = 311,
    RightWindows = 312,
    AltGr = 313,
    Print = 316,
    SysReq = 317,
    Break = 318,
    Menu = 319,
    Mouse0 = 323,
    Mouse1 = 324,
    Mouse2 = 325,
    Mouse6 = 329,
};

constexpr KeyCode LetterKey(char capital) {
    return static_cast<KeyCode>(static_cast<int>(KeyCode::A) + capital - 'A');
}
constexpr KeyCode DigitKey(int digit) {
    return static_cast<KeyCode>(static_cast<int>(KeyCode::Alpha0) + digit);
}
constexpr KeyCode KeypadKey(int digit) {
    return static_cast<KeyCode>(static_cast<int>(KeyCode::Keypad0) + digit);
}
constexpr KeyCode FunctionKey(int number) {
    return static_cast<KeyCode>(static_cast<int>(KeyCode::F1) + number - 1);
}

struct Touch {
    int id = 0;        // below 0 for the mouse
    Vector2 position;  // pixels from the lower left corner
    Vector2 movement;  // since the last frame
};

// What the devices say. It changes only at the start of a frame, so that one press is seen by every step and
// update of that frame. The finger that acts is also the pointer and its button 0, and a held left mouse
// button is also one touch. Fingers.h tells which one acts.
namespace Input {

bool WentDown(KeyCode key);
bool WentUp(KeyCode key);
bool IsHeld(KeyCode key);
bool AnyKeyWentDown();  // mouse buttons count
bool MouseWentDown(int button);
bool MouseWentUp(int button);
bool IsMouseHeld(int button);
void Swallow(KeyCode key);     // a widget has answered: the rest of the frame doesn't see it go down
void Undo(KeyCode key);        // it never went down, and won't go up: nobody sees this press
KeyCode MouseKey(int button);  // none for a button that the game doesn't know

// Of the last press; a mouse that moves is no finger, either.
bool IsFinger();
bool HasSlipped();  // too far for a finger that taps, at any time since then
bool IsTap();       // a finger has just been lifted where it landed
bool IsCutShort();  // what went up in this frame was taken from the player: that was no click
void Carry();       // in this frame it has something in hand, which stays with its finger

Vector2 PointerPosition();  // pixels from the lower left corner
Vector2 PointerMovement();
float Wheel();                        // notches since the last frame, away from the player is positive
const std::vector<Touch>& Touches();  // those that act, two at most, the pointer first
const std::string& TypedText();       // since the last frame, UTF-8

std::string_view NameOf(KeyCode key);   // as printed on an English keyboard
const std::vector<KeyCode>& AllKeys();  // ascending

// What a device, or a test in its place, reports. It shows from the next frame on, and in the order in which
// it came. A slow frame may bring a whole stroke, so each press has a turn of its own (engine/scene/Frame.h).
void ReportKey(KeyCode key, bool down);  // mouse buttons, too
void ReportPointer(Vector2 position);
void ReportWheel(float notches);
void ReportTouch(int finger, Vector2 position, bool down);
void ReportTouchMovement(int finger, Vector2 position);  // presses nothing if the finger has been released
void ReportText(std::string_view text);
void ReleaseAll();  // the window lost the focus

void BeginFrame();  // for the frame loop, in each turn
bool IsBehind();    // something waits for what came before it to be answered
void Reset();

}  // namespace Input
}  // namespace engine
