#pragma once

#include <vector>

#include "records/level/SandboxItemType.h"

class SandboxItem;
namespace engine {
class SceneObject;
}

class SandboxItems {
  public:
    static inline std::vector<SandboxItem*> m_Items;  // in the order in which they were switched on

    static SandboxItem* AddSandboxItemComponent(engine::SceneObject& object, SandboxItemType type);
    static void RemoveItem(engine::SceneObject& object);
};
