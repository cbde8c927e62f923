#pragma once

#include <memory>
#include <vector>

namespace engine {
class Mesh;
}

// A cache for the segments of WaterBlockMesh. Each is a copy of the mesh of WaterBlock's template, moved to
// its place in a block.
class WaterBlockMeshPool {
  public:
    static constexpr int MAX_MESHES = 500;

    static void Init();
    // The segment that is number `index` from the left. GetMesh takes it from the cache, AllocateMesh always
    // makes a new one.
    static std::shared_ptr<const engine::Mesh> GetMesh(int index);
    static std::shared_ptr<const engine::Mesh> AllocateMesh(int index);

  private:
    static inline std::shared_ptr<const engine::Mesh> m_OriginalMesh;
    static inline std::vector<std::shared_ptr<const engine::Mesh>> m_Meshes;
};
