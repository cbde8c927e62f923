#include "game/input/Bindings.h"

bool Binding::JustPressed() const {
    return engine::Input::WentDown(m_KeyCode) || engine::Input::WentDown(m_AltKeyCode);
}

bool Binding::JustReleased() const {
    return engine::Input::WentUp(m_KeyCode) || engine::Input::WentUp(m_AltKeyCode);
}

bool Binding::IsDown() const {
    return engine::Input::IsHeld(m_KeyCode) || engine::Input::IsHeld(m_AltKeyCode);
}

Binding* Bindings::GetBinding(BindingType type) {
    for (Binding& binding : m_Bindings)
        if (binding.m_BindingType == type) return &binding;
    return nullptr;
}
