#pragma once

#include <memory>

#include "engine/render/MeshRenderer.h"

// Draws a boat or an aircraft on the build mode's paper. Its drawing is large, and only read when a camera
// looks for it.
class VehicleDrawing : public engine::MeshRenderer {
  public:
    FIELDS(VehicleDrawing)
    engine::Box WorldBounds() const override;
    void Draw(engine::DrawList& list) const override;

  private:
    mutable std::shared_ptr<const engine::Mesh> m_Drawing;
};
