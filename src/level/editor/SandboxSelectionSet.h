#pragma once

#include <vector>

#include "engine/scene/Ref.h"

namespace engine {
class SceneObject;
}

// What is selected in the level editor.
class SandboxSelectionSet {
  public:
    static inline std::vector<engine::Ref<engine::SceneObject>> m_Items;

    // None unless exactly one item is selected.
    static engine::SceneObject* GetSelectedGameObject() {
        return m_Items.size() == 1 ? m_Items[0].Get() : nullptr;
    }
};
