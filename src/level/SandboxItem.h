#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "records/level/SandboxItemType.h"

namespace engine {
class Collider;
class Line;
class Texture;
}  // namespace engine

// What every object of a level carries that can be edited.
class SandboxItem : public engine::Component {
    FIELDS(SandboxItem)
    SandboxItemType m_Type{};
    std::string m_UndoGuid;
    std::vector<engine::Ref<engine::Collider>> m_Colliders;
    engine::Ref<engine::SceneObject> m_OriginalParent;
    bool m_HasOriginalParent = false;

    std::vector<engine::Ref<engine::Line>> m_Outlines;

    void Enabled() override;
    void Disabled() override;

    engine::Line* CreateOutline(std::shared_ptr<const engine::Texture> texture, float width, int layer);
    void UpdateOutlineFromBounds();  // a rectangle around the first collider
    void DisableOutline();
};
