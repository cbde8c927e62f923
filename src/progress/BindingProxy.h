#pragma once

#include "engine/content/Fields.h"

namespace engine {
enum class KeyCode : int;
}
enum class BindingType : int;

// The main and the alternative key of one action, as the profile stores them.
struct BindingProxy {
    BindingType m_BindingType{};
    engine::KeyCode m_KeyCode{};
    engine::KeyCode m_AltKeyCode{};
    FIELDS(BindingProxy)
};
