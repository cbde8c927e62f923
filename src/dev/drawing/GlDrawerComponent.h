#pragma once

#include <memory>

#include "engine/scene/Component.h"

namespace engine {
struct Material;
class Painter;
}  // namespace engine

namespace KeloPhysics::Viewers {

// On a camera: paints the queue of debug lines over its picture, and what the scene's gizmos show.
class GlDrawerComponent : public engine::Component {
    FIELDS(GlDrawerComponent)
    std::shared_ptr<const engine::Material> material;  // tints the lines; may be left out
    bool usePostRender = true;
    bool useGizmos = true;
    bool _autoClear = false;  // for scenes without a world, whose step would clear the queue

    void Enabled() override;
    void FixedUpdate() override;

  private:
    void Paint(engine::Painter& painter) const;
};

}  // namespace KeloPhysics::Viewers
