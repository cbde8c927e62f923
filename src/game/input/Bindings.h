#pragma once

#include <string>
#include <vector>

#include "engine/platform/Input.h"
#include "game/input/BindingType.h"

struct Binding {
    BindingType m_BindingType = BindingType::NONE;
    engine::KeyCode m_KeyCode = engine::KeyCode::None;
    engine::KeyCode m_AltKeyCode = engine::KeyCode::None;

    bool JustPressed() const;
    bool JustReleased() const;
    bool IsDown() const;
    std::string GetTooltipBindingString() const;
};

// The keys of all actions, in the order in which they were registered.
class Bindings {
  public:
    static inline std::vector<Binding> m_Bindings;

    static Binding* GetBinding(BindingType type);  // none for an action without keys
};
