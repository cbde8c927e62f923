#pragma once

#include <memory>

#include "engine/scene/Component.h"

class SandboxItem;
namespace engine {
class Line;
class Texture;
}  // namespace engine

// What rocks, ramps, pillars and their kin have in common: the editor holds them by their sandbox item, and
// it draws them as chalk lines in place of their meshes.
class LevelObject : public engine::Component {
    FIELDS(LevelObject)
    engine::Ref<SandboxItem> m_SandboxItem;

    void Created() override;

  protected:
    static bool IsEditing();
    static bool IsBuilding();
    static void SetOutlineTexture(engine::Line& outline,
                                  const std::shared_ptr<const engine::Texture>& texture);
    static void DashWhileBuilding(engine::Line& outline);
};
