#pragma once

#include <vector>

#include "engine/Component.h"
#include "records/SandboxItemType.h"

namespace engine {
class Collider;
}

// What every object of a level carries that can be edited.
class SandboxItem : public engine::Component {
    FIELDS(SandboxItem)
    SandboxItemType m_Type{};
    std::string m_UndoGuid;
    std::vector<engine::Ref<engine::Collider>> m_Colliders;
    engine::Ref<engine::SceneObject> m_OriginalParent;
    bool m_HasOriginalParent = false;

    void Enabled() override;
    void Disabled() override;
};
