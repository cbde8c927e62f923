#pragma once

#include <string>

#include "engine/platform/Input.h"
#include "input/BindingType.h"

// The states in which an action can be used. Actions without a common state may share a key.
enum class BindingModeFlags {
    None = 0,
    Build = 1,
    Sandbox = 2,
    BuildAndSandbox = 3,
    Simulation = 4,
    All = 7
};

// An action of the player and its two keys. While Control is held, the left mouse button counts as the right
// one.
struct Binding {
    using KeyCode = engine::KeyCode;

    BindingType m_BindingType;
    std::string m_DisplayNameLocId;
    KeyCode m_KeyCode;
    KeyCode m_KeyCodeDefault;
    KeyCode m_AltKeyCode;
    KeyCode m_AltKeyCodeDefault;
    BindingModeFlags m_Modes = BindingModeFlags::None;

    Binding(BindingType type, std::string displayNameLocId, KeyCode keyCode, KeyCode altKeyCode);

    bool JustPressed() const;  // ignores presses on the interface
    bool JustPressedRaw() const;
    bool JustReleased() const;
    bool IsDown() const;
    bool IsDownRaw() const;  // includes presses on the interface
    KeyCode GetModifiedKeyCode() const;
    KeyCode GetModifiedAltKeyCode() const;
    bool Contains(KeyCode keycode) const { return keycode == m_KeyCode || keycode == m_AltKeyCode; }

    bool SharesModeWith(const Binding& other) const {
        return (static_cast<int>(m_Modes) & static_cast<int>(other.m_Modes)) != 0;
    }

    void SetBindingKeyCode(KeyCode keycode) { m_KeyCode = keycode; }
    void SetBindingAltKeyCode(KeyCode keycode) { m_AltKeyCode = keycode; }
    void ClearKeyBinding() { m_KeyCode = KeyCode::None; }
    void ClearAltKeyBinding() { m_AltKeyCode = KeyCode::None; }
    void ClearBindings() { m_KeyCode = m_AltKeyCode = KeyCode::None; }
    void SetDefaultBindings();

    std::string GetKeyBindingString() const { return FormatKeyCodeForDisplay(m_KeyCode); }
    std::string GetAltKeyBindingString() const { return FormatKeyCodeForDisplay(m_AltKeyCode); }
    std::string GetTooltipBindingString() const;  // empty if it has no keys
    std::string GetTipsBindingString() const;
    static std::string FormatKeyCodeForDisplay(KeyCode keycode);
};
