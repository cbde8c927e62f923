#pragma once

#include <memory>

namespace engine {
class Mesh;
}

// Creates the mesh of a WaterBlock from segments that are 2 m wide. The first segment is centred at x = 0.
class WaterBlockMesh {
  public:
    // Y of the surface in every mesh; high blocks reach further down.
    static constexpr float DEFAULT_HEIGHT = 4.0f;

    static std::shared_ptr<engine::Mesh> Create(float width, float height);

  private:
    static void SetUVs(engine::Mesh& mesh, float width);
    static void TranslateMeshVerts(engine::Mesh& mesh, float height);
};
