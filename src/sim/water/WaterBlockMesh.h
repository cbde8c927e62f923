#pragma once

#include <memory>

namespace engine {
class Mesh;
}

// The mesh of a block of water: segments of two units side by side, the first about x = 0.
class WaterBlockMesh {
  public:
    static constexpr float DEFAULT_HEIGHT = 4.0f;  // where its top is, however far down it reaches

    static std::shared_ptr<engine::Mesh> Create(float width, float height);

  private:
    static void SetUVs(engine::Mesh& mesh, float width);
    static void TranslateMeshVerts(engine::Mesh& mesh, float height);
};
