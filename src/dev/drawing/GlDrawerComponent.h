#pragma once

#include <memory>

#include "engine/scene/Component.h"

namespace engine {
struct Material;
class Painter;
}  // namespace engine

namespace KeloPhysics::Viewers {

// Paints the queued lines of GlDrawer, and the lines of the scene's Gizmos, over the picture of the camera on
// the same object.
class GlDrawerComponent : public engine::Component {
    FIELDS(GlDrawerComponent)
    std::shared_ptr<const engine::Material> material;  // its color tints the lines; may be null
    bool usePostRender = true;
    bool useGizmos = true;
    bool _autoClear = false;  // for scenes without a World, which would clear the queue in each step

    void Enabled() override;
    void FixedUpdate() override;

  private:
    void Paint(engine::Painter& painter) const;
};

}  // namespace KeloPhysics::Viewers
