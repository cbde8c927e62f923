#include "engine/platform/Input.h"

#include <algorithm>
#include <array>
#include <deque>
#include <map>

namespace engine::Input {
namespace {

constexpr int KeyCount = static_cast<int>(KeyCode::Mouse6) + 1;
constexpr int MouseFinger = -1;  // the touch that a held left mouse button stands for

struct Key {
    bool isHeld = false;
    bool wentDown = false;
    bool wentUp = false;
    bool HasChanged() const { return wentDown || wentUp; }
};

struct Report {
    enum class Kind { Key, Pointer, Wheel, Touch, TouchMovement, Text, ReleaseAll };
    Kind kind = Kind::Key;
    int number = 0;  // of the key or the finger
    bool down = false;
    float notches = 0.0f;
    Vector2 position{};
    std::string text{};
};

struct State {
    std::deque<Report> reports;
    std::array<Key, KeyCount> keys;
    Vector2 pointer;
    Vector2 pointerBefore;
    float wheel = 0.0f;
    std::string text;
    std::vector<Touch> fingers;
    std::vector<Touch> touches;  // the fingers, or the mouse in their place
    int firstFinger = 0;         // moves the pointer and holds mouse button 0
    bool hasFirstFinger = false;
};

State state;

Key* Find(int number) {
    return number > 0 && number < KeyCount ? &state.keys[static_cast<size_t>(number)] : nullptr;
}
const Key& Get(KeyCode key) {
    static const Key none;
    const Key* found = Find(static_cast<int>(key));
    return found ? *found : none;
}

bool HasButtonChanged() {
    for (int button = 0; button <= 6; button++)
        if (Get(MouseKey(button)).HasChanged()) return true;
    return false;
}

bool HasPointerMoved() {
    return !(state.pointer == state.pointerBefore);
}

void SetKey(Key& key, bool down) {
    if (key.isHeld == down) return;
    key.isHeld = down;
    (down ? key.wentDown : key.wentUp) = true;
}

// These answer false when the report has to wait for the next frame: a key shows one change in a frame, and
// the pointer stays where a button was pressed or let go. A button is let go in a frame after the pointer
// came there, so that a stroke too quick for the frames still ends where it was shown.
bool ApplyKey(int number, bool down) {
    Key* key = Find(number);
    if (!key || key->isHeld == down) return true;
    const bool isButton = number >= static_cast<int>(KeyCode::Mouse0);
    if (key->HasChanged() || (isButton && !down && HasPointerMoved())) return false;
    SetKey(*key, down);
    return true;
}

bool ApplyPointer(Vector2 position) {
    if (HasButtonChanged()) return false;
    state.pointer = position;
    return true;
}

bool ApplyTouch(const Report& report) {
    const auto finger =
        std::ranges::find_if(state.fingers, [&](const Touch& touch) { return touch.id == report.number; });
    const bool isKnown = finger != state.fingers.end();
    if (!isKnown && (!report.down || report.kind == Report::Kind::TouchMovement)) return true;
    const bool isFirst =
        isKnown ? state.hasFirstFinger && state.firstFinger == report.number : state.fingers.empty();
    if (isFirst && HasButtonChanged()) return false;

    if (!isKnown) {
        state.fingers.push_back({report.number, report.position, {}});
        if (!isFirst) return true;
        state.firstFinger = report.number;
        state.hasFirstFinger = true;
        // It lands anywhere: that is no movement.
        state.pointerBefore = state.pointer = report.position;
        SetKey(*Find(static_cast<int>(KeyCode::Mouse0)), true);
        return true;
    }
    finger->movement += report.position - finger->position;
    finger->position = report.position;
    if (isFirst) state.pointer = report.position;
    if (report.down) return true;
    if (isFirst && HasPointerMoved()) return false;
    state.fingers.erase(finger);
    if (!isFirst) return true;
    state.hasFirstFinger = false;
    SetKey(*Find(static_cast<int>(KeyCode::Mouse0)), false);
    return true;
}

bool ApplyReleaseAll() {
    for (const Key& key : state.keys)
        if (key.isHeld && key.HasChanged()) return false;
    for (Key& key : state.keys) SetKey(key, false);
    state.fingers.clear();
    state.hasFirstFinger = false;
    return true;
}

bool Apply(const Report& report) {
    switch (report.kind) {
        case Report::Kind::Key:
            return ApplyKey(report.number, report.down);
        case Report::Kind::Pointer:
            return ApplyPointer(report.position);
        case Report::Kind::Touch:
        case Report::Kind::TouchMovement:
            return ApplyTouch(report);
        case Report::Kind::ReleaseAll:
            return ApplyReleaseAll();
        case Report::Kind::Wheel:
            state.wheel += report.notches;
            return true;
        case Report::Kind::Text:
            state.text += report.text;
            return true;
    }
    return true;
}

void CollectTouches() {
    state.touches = state.fingers;
    if (state.touches.empty() && IsMouseHeld(0))
        state.touches.push_back({MouseFinger, state.pointer, PointerMovement()});
}

const std::map<KeyCode, std::string>& Names() {
    static const std::map<KeyCode, std::string> names = [] {
        std::map<KeyCode, std::string> made = {
            {KeyCode::Backspace, "Backspace"},
            {KeyCode::Tab, "Tab"},
            {KeyCode::Clear, "Clear"},
            {KeyCode::Return, "Return"},
            {KeyCode::Pause, "Pause"},
            {KeyCode::Escape, "Escape"},
            {KeyCode::Space, "Space"},
            {KeyCode::Quote, "'"},
            {KeyCode::Comma, ","},
            {KeyCode::Minus, "-"},
            {KeyCode::Period, "."},
            {KeyCode::Slash, "/"},
            {KeyCode::Semicolon, ";"},
            {KeyCode::Equals, "="},
            {KeyCode::LeftBracket, "["},
            {KeyCode::Backslash, "\\"},
            {KeyCode::RightBracket, "]"},
            {KeyCode::BackQuote, "`"},
            {KeyCode::Tilde, "Tilde"},
            {KeyCode::Delete, "Delete"},
            {KeyCode::KeypadPeriod, "Keypad ."},
            {KeyCode::KeypadDivide, "Keypad /"},
            {KeyCode::KeypadMultiply, "Keypad *"},
            {KeyCode::KeypadMinus, "Keypad -"},
            {KeyCode::KeypadPlus, "Keypad +"},
            {KeyCode::KeypadEnter, "Enter"},
            {KeyCode::KeypadEquals, "Keypad ="},
            {KeyCode::UpArrow, "Up"},
            {KeyCode::DownArrow, "Down"},
            {KeyCode::RightArrow, "Right"},
            {KeyCode::LeftArrow, "Left"},
            {KeyCode::Insert, "Insert"},
            {KeyCode::Home, "Home"},
            {KeyCode::End, "End"},
            {KeyCode::PageUp, "Page Up"},
            {KeyCode::PageDown, "Page Down"},
            {KeyCode::NumLock, "Num Lock"},
            {KeyCode::CapsLock, "Caps Lock"},
            {KeyCode::ScrollLock, "Scroll Lock"},
            {KeyCode::RightShift, "Right Shift"},
            {KeyCode::LeftShift, "Left Shift"},
            {KeyCode::RightControl, "Right Control"},
            {KeyCode::LeftControl, "Left Control"},
            {KeyCode::RightAlt, "Right Alt"},
            {KeyCode::LeftAlt, "Left Alt"},
            {KeyCode::RightCommand, "Right Command"},
            {KeyCode::LeftCommand, "Left Command"},
            {KeyCode::LeftWindows, "Left Windows"},
            {KeyCode::RightWindows, "Right Windows"},
            {KeyCode::AltGr, "AltGr"},
            {KeyCode::Print, "Print"},
            {KeyCode::SysReq, "SysReq"},
            {KeyCode::Break, "Break"},
            {KeyCode::Menu, "Menu"},
        };
        const auto addRow = [&](KeyCode first, int count, const auto& nameOf) {
            for (int i = 0; i < count; i++)
                made[static_cast<KeyCode>(static_cast<int>(first) + i)] = nameOf(i);
        };
        addRow(KeyCode::Alpha0, 10, [](int i) { return std::to_string(i); });
        addRow(KeyCode::A, 26, [](int i) { return std::string(1, static_cast<char>('A' + i)); });
        addRow(KeyCode::Keypad0, 10, [](int i) { return "Keypad " + std::to_string(i); });
        addRow(KeyCode::F1, 15, [](int i) { return "F" + std::to_string(i + 1); });
        addRow(KeyCode::Mouse0, 7, [](int i) { return "Mouse " + std::to_string(i + 1); });
        return made;
    }();
    return names;
}

}  // namespace

bool WentDown(KeyCode key) {
    return Get(key).wentDown;
}
bool WentUp(KeyCode key) {
    return Get(key).wentUp;
}
bool IsHeld(KeyCode key) {
    return Get(key).isHeld;
}
void Swallow(KeyCode key) {
    if (Key* found = Find(static_cast<int>(key))) found->wentDown = false;
}
void Undo(KeyCode key) {
    if (Key* found = Find(static_cast<int>(key))) found->isHeld = found->wentDown = false;
    CollectTouches();
}
bool AnyKeyWentDown() {
    return std::ranges::any_of(state.keys, [](const Key& key) { return key.wentDown; });
}
bool MouseWentDown(int button) {
    return WentDown(MouseKey(button));
}
bool MouseWentUp(int button) {
    return WentUp(MouseKey(button));
}
bool IsMouseHeld(int button) {
    return IsHeld(MouseKey(button));
}
KeyCode MouseKey(int button) {
    return button >= 0 && button <= 6 ? static_cast<KeyCode>(static_cast<int>(KeyCode::Mouse0) + button)
                                      : KeyCode::None;
}

Vector2 PointerPosition() {
    return state.pointer;
}
Vector2 PointerMovement() {
    return state.pointer - state.pointerBefore;
}
float Wheel() {
    return state.wheel;
}
const std::vector<Touch>& Touches() {
    return state.touches;
}
const std::string& TypedText() {
    return state.text;
}

std::string_view NameOf(KeyCode key) {
    const auto name = Names().find(key);
    return name == Names().end() ? std::string_view() : name->second;
}

const std::vector<KeyCode>& AllKeys() {
    static const std::vector<KeyCode> keys = [] {
        std::vector<KeyCode> made;
        for (const auto& [key, name] : Names()) made.push_back(key);
        return made;
    }();
    return keys;
}

void ReportKey(KeyCode key, bool down) {
    state.reports.push_back({.kind = Report::Kind::Key, .number = static_cast<int>(key), .down = down});
}
void ReportPointer(Vector2 position) {
    state.reports.push_back({.kind = Report::Kind::Pointer, .position = position});
}
void ReportWheel(float notches) {
    state.reports.push_back({.kind = Report::Kind::Wheel, .notches = notches});
}
void ReportTouch(int finger, Vector2 position, bool down) {
    state.reports.push_back(
        {.kind = Report::Kind::Touch, .number = finger, .down = down, .position = position});
}
void ReportTouchMovement(int finger, Vector2 position) {
    state.reports.push_back(
        {.kind = Report::Kind::TouchMovement, .number = finger, .down = true, .position = position});
}
void ReportText(std::string_view text) {
    state.reports.push_back({.kind = Report::Kind::Text, .text = std::string(text)});
}
void ReleaseAll() {
    state.reports.push_back({.kind = Report::Kind::ReleaseAll});
}

void BeginFrame() {
    for (Key& key : state.keys) key.wentDown = key.wentUp = false;
    for (Touch& finger : state.fingers) finger.movement = {};
    state.pointerBefore = state.pointer;
    state.wheel = 0.0f;
    state.text.clear();
    while (!state.reports.empty() && Apply(state.reports.front())) state.reports.pop_front();
    CollectTouches();
}

void Reset() {
    state = {};
}

}  // namespace engine::Input
