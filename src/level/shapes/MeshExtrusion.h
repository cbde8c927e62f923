#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

#include "engine/math/WorldMatrix.h"

namespace engine {
class Mesh;
}

// Makes a solid of a flat mesh: walls along its outline, and the mesh itself as a lid on both ends.
class MeshExtrusion {
  public:
    struct Edge {
        std::array<uint32_t, 2> vertexIndex{};  // in the direction of its first triangle
        std::array<uint32_t, 2> faceIndex{};    // the same twice where only one triangle has it
    };

    static void ExtrudeMesh(const engine::Mesh& srcMesh, engine::Mesh& extrudedMesh, float distance);  // in z
    // The walls lead from each place of the outline to the next. Normals are calculated, bounds are not.
    static void ExtrudeMesh(const engine::Mesh& srcMesh, engine::Mesh& extrudedMesh,
                            std::span<const engine::WorldMatrix> extrusion, std::span<const Edge> edges,
                            bool invertFaces);

    static std::vector<Edge> BuildManifoldEdges(const engine::Mesh& mesh);  // its outline
    static std::vector<Edge> BuildEdges(size_t vertexCount, std::span<const uint32_t> triangles);
};
