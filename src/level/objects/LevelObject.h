#pragma once

#include <memory>

#include "engine/scene/Component.h"

class SandboxItem;
namespace engine {
class Line;
class Texture;
}  // namespace engine

// The base class of rocks, ramps, pillars and other level objects. Each has a SandboxItem, and is drawn in
// the editor as chalk lines instead of its mesh.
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
