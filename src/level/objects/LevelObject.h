#pragma once

#include <memory>

#include "engine/scene/Component.h"

class SandboxItem;
namespace engine {
class Line;
class Texture;
}  // namespace engine

// Base class of the scenery and obstacles that the level's author places: rocks, ramps, pillars and others.
// The editor shows them as chalk outlines instead of their meshes.
class LevelObject : public engine::Component {
    FIELDS(LevelObject)
    engine::Ref<SandboxItem> m_SandboxItem;

    void Created() override;

  protected:
    static bool IsEditing();
    static bool IsBuilding();
    static void SetOutlineTexture(engine::Line& outline,
                                  const std::shared_ptr<const engine::Texture>& texture);
    static void DashWhileBuilding(engine::Line& outline);  // dashed in the build mode, chalk in the editor
};
