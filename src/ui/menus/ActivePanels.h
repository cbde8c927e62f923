#pragma once

#include <vector>

#include "engine/scene/Ref.h"

namespace engine {
class SceneObject;
}
enum class WindowGroup;

// The open windows, in the order in which they opened. Only the last one reads keys.
class ActivePanels {
  public:
    static inline std::vector<engine::Ref<engine::SceneObject>> m_Panels;

    static void Add(engine::SceneObject& panel);
    static void Remove(const engine::SceneObject& panel);
    static bool None();
    static bool AreLeaving();  // all that there are: none of them answers any more
    static bool IsTopPanel(const engine::SceneObject& panel);

    // What the open windows say of themselves.
    static bool AnyTakesKeys();
    static bool AnyHoldsCamera();
    static bool AnyIsOf(WindowGroup group);
    static void Hide(WindowGroup group);  // at once and without a sound
};
