#pragma once

#include <vector>

#include "engine/scene/Ref.h"

namespace engine {
class SceneObject;
}
enum class WindowGroup;

// The list of all open windows, in the order in which they were opened. Only the last one reads keys.
class ActivePanels {
  public:
    static inline std::vector<engine::Ref<engine::SceneObject>> m_Panels;

    static void Add(engine::SceneObject& panel);
    static void Remove(const engine::SceneObject& panel);
    static bool None();
    static bool AreAllClosing();  // false if no window is open
    static bool IsTopPanel(const engine::SceneObject& panel);

    // Whether any open window has this setting (see Window.h).
    static bool AnyBlocksKeys();
    static bool AnyLocksCamera();
    static bool AnyInGroup(WindowGroup group);
    static void Hide(WindowGroup group);  // closes the group's windows at once and without a sound
};
