#include "engine/platform/Input.h"

#include <algorithm>
#include <array>
#include <deque>
#include <map>
#include <optional>
#include <utility>

#include "engine/platform/DeferredKeys.h"
#include "engine/platform/Device.h"
#include "engine/platform/Fingers.h"
#include "engine/platform/ReleaseStabilizer.h"

namespace engine::Input {
namespace {

constexpr int KeyCount = static_cast<int>(KeyCode::Mouse6) + 1;
constexpr int MouseFinger = -1;  // the id of the touch that stands for a held left mouse button

struct Key {
    bool isHeld = false;
    bool wentDown = false;
    bool wentUp = false;
    bool HasChanged() const { return wentDown || wentUp; }
};

// An event from a device. It waits in a queue until its turn.
struct Report {
    enum class Kind { Key, Pointer, Wheel, Touch, TouchMovement, Text, ReleaseAll };
    Kind kind = Kind::Key;
    int number = 0;  // number of the key or id of the finger
    bool down = false;
    float notches = 0.0f;
    Vector2 position{};
    std::string text{};
};

struct State {
    ReleaseStabilizer releaseStabilizer;
    std::deque<Report> reports;
    std::array<Key, KeyCount> keys;
    bool hasKeyChanged = false;   // since the last frame
    bool hasKeyGoneDown = false;  // also if a widget has swallowed the press
    Vector2 pointer;
    Vector2 pointerBefore;
    float wheel = 0.0f;
    std::string text;
    Fingers fingers;             // their pointer moves the pointer below and presses mouse button 0
    std::vector<Touch> touches;  // the active fingers, or the mouse if there are none
    Vector2 pressPosition;       // where mouse button 0 last went down
    // Whether the last press came from a finger; not known before the first press.
    std::optional<bool> isFinger;
    // The functions with the same names explain these flags in Input.h.
    bool hasExceededTapRadius = false;
    bool isDragging = false;
    bool wasPressCancelled = false;
    bool hasPendingReports = false;
    // See DeferKeys().
    struct KeyDeferral {
        KeyCode unlessFirst;
        std::vector<KeyCode> allBut;
    };
    std::optional<KeyDeferral> deferral;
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

bool HasPointerMoved() {
    return !(state.pointer == state.pointerBefore);
}

void SetKey(Key& key, bool down) {
    if (key.isHeld == down) return;
    key.isHeld = down;
    (down ? key.wentDown : key.wentUp) = true;
    state.hasKeyChanged = true;
    state.hasKeyGoneDown |= down;
}

// Returns whether a key or button has to wait for the next turn. Each press has a turn of its own, after
// everything that came before it, so that the game reacts to the player's actions one by one, however fast
// they were. Only releases may share a turn.
bool MustWait(bool down) {
    return HasPointerMoved() || state.wheel != 0.0f || (state.hasKeyChanged && (down || AnyKeyWentDown()));
}

// The pointer doesn't move in a turn in which a key or button has changed or the wheel has turned.
bool PointerMustWait() {
    return state.hasKeyChanged || state.wheel != 0.0f;
}

// The Apply functions return false if the report has to wait for the next turn.
bool ApplyKey(int number, bool down) {
    Key* key = Find(number);
    if (!key || key->isHeld == down) return true;
    const bool isButton = number >= static_cast<int>(KeyCode::Mouse0);
    if (MustWait(down)) return false;
    SetKey(*key, down);
    // The same key has both characters, and players can bind either of them.
    if (number == static_cast<int>(KeyCode::BackQuote)) SetKey(*Find(static_cast<int>(KeyCode::Tilde)), down);
    if (isButton && down) state.isFinger = false;
    return true;
}

bool ApplyPointer(Vector2 position) {
    if (PointerMustWait()) return false;
    state.pointer = position;
    if (!IsMouseHeld(0)) state.isFinger = false;  // the next press will probably come from the mouse
    return true;
}

void SetPointerButton(bool down) {
    SetKey(*Find(static_cast<int>(KeyCode::Mouse0)), down);
}

// If there is no pointer, the new finger becomes the pointer and presses button 0. If the pointer rests, it
// first releases the button, and the new finger takes over in the next turn.
bool LandFinger(int finger, Vector2 position) {
    const bool takesOver = state.fingers.PointerRests();
    if (state.fingers.HasPointer() && !takesOver) {
        state.fingers.Land(finger, position);
        return true;
    }
    if (MustWait(true)) return false;
    if (takesOver) {
        state.fingers.PutPointerToRest();
        state.wasPressCancelled = true;
        SetPointerButton(false);
        return false;
    }
    state.fingers.Land(finger, position);
    state.isFinger = true;
    // The pointer jumps to the finger, which doesn't count as a movement.
    state.pointerBefore = state.pointer = position;
    SetPointerButton(true);
    return true;
}

bool ApplyTouch(const Report& report) {
    if (!state.fingers.Has(report.number)) {
        const bool lands = report.down && report.kind == Report::Kind::Touch;
        return !lands || LandFinger(report.number, report.position);
    }
    const bool isPointer = state.fingers.IsPointer(report.number);
    if (isPointer && PointerMustWait()) return false;
    state.fingers.Move(report.number, report.position);
    if (isPointer) state.pointer = report.position;
    if (report.down) return true;
    // The game first sees where the finger lets go, and in the next turn that it has.
    if (isPointer ? MustWait(false) : state.fingers.HasJustMoved(report.number)) return false;
    state.fingers.Lift(report.number);
    if (isPointer) SetPointerButton(false);
    return true;
}

bool ApplyReleaseAll() {
    for (const Key& key : state.keys)
        if (key.isHeld && key.HasChanged()) return false;
    for (Key& key : state.keys) SetKey(key, false);
    state.fingers = {};
    state.wasPressCancelled = true;
    return true;
}

bool ApplyWheel(float notches) {
    if (state.hasKeyChanged || HasPointerMoved()) return false;
    state.wheel += notches;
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
            return ApplyWheel(report.notches);
        case Report::Kind::Text:
            state.text += report.text;
            return true;
    }
    return true;
}

bool IsKeyOrText(const Report& report) {
    return report.kind == Report::Kind::Text ||
           (report.kind == Report::Kind::Key && report.number < static_cast<int>(KeyCode::Mouse0));
}

void ApplyReports() {
    const auto deferral = std::exchange(state.deferral, {});
    state.hasPendingReports = false;
    std::deque<Report>& reports = state.reports;
    bool someWait = false;
    for (auto report = reports.begin(); report != reports.end();) {
        const auto key = static_cast<KeyCode>(report->number);
        if (deferral && IsKeyOrText(*report) &&
            std::ranges::find(deferral->allBut, key) == deferral->allBut.end()) {
            someWait |= report->down && key != deferral->unlessFirst;
            if (someWait) {
                ++report;
                continue;
            }
        }
        state.hasPendingReports = !Apply(*report);
        if (state.hasPendingReports) return;
        // Deferred keys are forgotten, because nobody may report their release after the window has lost the
        // focus.
        const bool forgets = report->kind == Report::Kind::ReleaseAll;
        report = reports.erase(forgets ? reports.begin() : report, report + 1);
    }
}

// Two active fingers press nothing, so this ends the press of the first one.
void EndPressOfPinch() {
    if (!state.fingers.HavePinched()) return;
    state.wasPressCancelled = true;
    if (state.fingers.HasPointer() && !AnyKeyWentDown()) SetPointerButton(false);
}

void CollectTouches() {
    state.fingers.CollectActive(state.touches);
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
void ConsumePress(KeyCode key) {
    if (Key* found = Find(static_cast<int>(key))) found->wentDown = false;
}
void CancelPress(KeyCode key) {
    if (Key* found = Find(static_cast<int>(key))) found->isHeld = found->wentDown = false;
    state.hasKeyGoneDown = false;  // no other press shares its turn
    CollectTouches();
}
bool AnyKeyWentDown() {
    return state.hasKeyGoneDown;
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

bool IsFinger() {
    return state.isFinger.value_or(Device::IsPhone());
}
bool HasExceededTapRadius() {
    return state.hasExceededTapRadius;
}
bool IsTap() {
    return IsFinger() && MouseWentUp(0) && !state.hasExceededTapRadius && !state.wasPressCancelled;
}
bool IsStill() {
    return IsFinger() && !state.fingers.PointerHasMoved();
}
bool IsPinch() {
    return IsFinger() && state.fingers.HavePinched();
}
bool WasPressCancelled() {
    return state.wasPressCancelled;
}
void MarkDragging() {
    state.isDragging = true;
}
void DeferKeys(KeyCode unlessFirst, std::vector<KeyCode> allBut) {
    state.deferral = {unlessFirst, std::move(allBut)};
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
    if (down)
        state.releaseStabilizer.Land(finger, position);
    else
        position = state.releaseStabilizer.Lift(finger, position);
    state.reports.push_back(
        {.kind = Report::Kind::Touch, .number = finger, .down = down, .position = position});
}
void ReportTouchMovement(int finger, Vector2 position) {
    state.releaseStabilizer.Move(finger, position);
    state.reports.push_back(
        {.kind = Report::Kind::TouchMovement, .number = finger, .down = true, .position = position});
}
void ReportText(std::string_view text) {
    state.reports.push_back({.kind = Report::Kind::Text, .text = std::string(text)});
}
void ReleaseAll() {
    state.releaseStabilizer = {};
    state.reports.push_back({.kind = Report::Kind::ReleaseAll});
}

void BeginFrame() {
    state.hasKeyGoneDown = false;
    if (std::exchange(state.hasKeyChanged, false))
        for (Key& key : state.keys) key.wentDown = key.wentUp = false;
    state.fingers.BeginFrame(std::exchange(state.isDragging, false));
    state.wasPressCancelled = false;
    state.pointerBefore = state.pointer;
    state.wheel = 0.0f;
    state.text.clear();
    ApplyReports();
    EndPressOfPinch();
    if (MouseWentDown(0)) {
        state.pressPosition = state.pointer;
        state.hasExceededTapRadius = false;
    }
    state.hasExceededTapRadius |= Distance(state.pointer, state.pressPosition) > Fingers::TapRadius();
    CollectTouches();
}

bool HasPendingReports() {
    return state.hasPendingReports;
}

void Reset() {
    state = {};
}

}  // namespace engine::Input
