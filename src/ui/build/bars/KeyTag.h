#pragma once

#include <cstdint>

#include "engine/scene/Component.h"

namespace engine {
class Label;
enum class KeyCode : int;
}  // namespace engine

// On the face of a button: the key of the action that its tooltip names. A phone has none, and who plays with
// a finger needs none.
class KeyTag : public engine::Component {
    FIELDS(KeyTag)
    engine::Ref<engine::SceneObject> m_Plate;
    engine::Ref<engine::Label> m_Key;

    void Enabled() override { Update(); }
    void Update() override;

  private:
    engine::KeyCode m_Shown{-1};
    uint32_t m_TextsVersion = 0;
};
