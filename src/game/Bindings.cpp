/*
 * Finds the first binding of a type, or null, and lets either of its two keys trigger it.
 */
#include "game/Bindings.h"

bool Binding::JustPressed() const {
    return engine::Input::WentDown(m_KeyCode) || engine::Input::WentDown(m_AltKeyCode);
}

Binding* Bindings::GetBinding(BindingType type) {
    for (Binding& binding : m_Bindings)
        if (binding.m_BindingType == type) return &binding;
    return nullptr;
}
