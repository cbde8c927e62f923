#pragma once

#include "engine/render/MeshRenderer.h"

// Draws the mesh of a piece of terrain. When the piece is raised, the foot of the mesh stays where it was, so
// that all raised pieces can share one mesh.
class TerrainRenderer : public engine::MeshRenderer {
  public:
    FIELDS(TerrainRenderer)
    float m_HeightAdded = 0.0f;  // metres by which the foot is lower than in the mesh; see TerrainIsland

    engine::Box WorldBounds() const override;
    void Draw(engine::DrawList& list) const override;

  private:
    engine::WorldMatrix FootMatrix() const;
};
