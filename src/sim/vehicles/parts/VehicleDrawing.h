#pragma once

#include "engine/render/MeshRenderer.h"
#include "sim/vehicles/parts/VehiclePortrait.h"

// Draws a boat or an aircraft on the build mode's paper. Its drawing is large, and only read when a camera
// looks for it.
class VehicleDrawing : public engine::MeshRenderer {
  public:
    FIELDS(VehicleDrawing)
    engine::Box WorldBounds() const override;
    void Draw(engine::DrawList& list) const override;
    bool Preload() const override;

  private:
    const VehiclePortrait::Drawing& Drawing() const;

    mutable VehiclePortrait::Drawing m_Drawing;
};
