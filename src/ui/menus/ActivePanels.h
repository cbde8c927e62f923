#pragma once

#include <vector>

#include "engine/scene/Ref.h"

namespace engine {
class SceneObject;
}

// The open windows that take the keyboard away from the game, in the order in which they opened. Only the
// last one reads keys.
class ActivePanels {
  public:
    static inline std::vector<engine::Ref<engine::SceneObject>> m_Panels;

    static void Add(engine::SceneObject& panel);
    static void Remove(const engine::SceneObject& panel);
    static bool None();
    static bool IsTopPanel(const engine::SceneObject& panel);
};
