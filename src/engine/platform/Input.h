#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Vector2.h"

namespace engine {

// The keys and the mouse buttons. Players' profiles store these numbers, so they must not change. A key that
// prints a character has the code of that character.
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

// A finger on the screen, or the mouse while its left button is held.
struct Touch {
    int id = 0;        // negative for the mouse
    Vector2 position;  // in pixels, from the lower left corner
    Vector2 movement;  // since the last frame
};

// The state of keys, mouse and fingers. It changes only at the start of a frame (more precisely, of a turn;
// see engine/scene/Frame.h), so all code in a frame sees the same. The first active finger is also the
// pointer with button 0, and a held left mouse button is also a touch. Fingers.h decides which are active.
namespace Input {

bool WentDown(KeyCode key);
bool WentUp(KeyCode key);
bool IsHeld(KeyCode key);
bool AnyKeyWentDown();  // includes mouse buttons
bool MouseWentDown(int button);
bool MouseWentUp(int button);
bool IsMouseHeld(int button);
// For a widget that has used the key: WentDown() is false for the rest of the frame.
void ConsumePress(KeyCode key);
void CancelPress(KeyCode key);  // cancels a press completely: the key is neither held, nor will it go up
KeyCode MouseKey(int button);   // KeyCode::None for a button that the game doesn't know

// Whether the last press came from a finger, and the mouse hasn't moved since.
bool IsFinger();
bool HasExceededTapRadius();  // since the last press, the pointer was at some time too far away for a tap
bool IsTap();                 // a finger was lifted in this frame, and had stayed in its place
bool WasPressCancelled();  // the press ended in this frame, but not by the player's will, so it is no click
// Call this in each frame in which the pointer drags something; then no other finger can take over.
void MarkDragging();

Vector2 PointerPosition();  // in pixels, from the lower left corner
Vector2 PointerMovement();
float Wheel();                        // notches since the last frame; positive means away from the player
const std::vector<Touch>& Touches();  // the active fingers or the mouse: at most two, the pointer first
const std::string& TypedText();       // in UTF-8, since the last frame

std::string_view NameOf(KeyCode key);   // as printed on an English keyboard
const std::vector<KeyCode>& AllKeys();  // in ascending order

// Called by the devices, and by tests in their place. The reports take effect from the next frame on, in
// their order. After a slow frame there may be many, which are then spread over several turns (see
// engine/scene/Frame.h).
void ReportKey(KeyCode key, bool down);  // also for mouse buttons
void ReportPointer(Vector2 position);
void ReportWheel(float notches);
void ReportTouch(int finger, Vector2 position, bool down);
void ReportTouchMovement(int finger, Vector2 position);  // ignored if the finger was already lifted
void ReportText(std::string_view text);
void ReleaseAll();  // call this when the window loses the focus

void BeginFrame();         // called by the frame loop, in each turn
bool HasPendingReports();  // some reports have to wait for another turn of this frame
void Reset();

}  // namespace Input
}  // namespace engine
