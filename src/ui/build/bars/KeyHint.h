#pragma once

#include <cstdint>

#include "engine/scene/Component.h"

namespace engine {
class Label;
enum class KeyCode : int;
}  // namespace engine

// A small label on a button with the key for the button's action, taken from its ToolTipText. Hidden on
// phones, and while the player uses a finger.
class KeyHint : public engine::Component {
    FIELDS(KeyHint)
    engine::Ref<engine::SceneObject> m_Background;
    engine::Ref<engine::Label> m_Key;

    void LateUpdate() override;  // after the panels have decided what their buttons do

  private:
    // What the label shows now: the key, and the version of the texts that named it.
    engine::KeyCode m_ShownKey{-1};
    uint32_t m_TextsVersion = 0;
};
