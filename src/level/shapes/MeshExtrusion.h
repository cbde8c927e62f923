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

// Turns a flat mesh into a solid one: adds walls along its outline, and uses the mesh as the front and the
// back. Custom shapes are made this way.
class MeshExtrusion {
  public:
    struct Edge {
        std::array<uint32_t, 2> vertexIndex{};  // in the order of the first triangle
        // The two triangles at the edge; the same one twice at the outline.
        std::array<uint32_t, 2> faceIndex{};
    };

    // Along z.
    static void ExtrudeMesh(const engine::Mesh& srcMesh, engine::Mesh& extrudedMesh, float distance);
    // `extrusion` holds the poses of the outline; walls are built from each to the next. Calculates the
    // normals, but not the bounds.
    static void ExtrudeMesh(const engine::Mesh& srcMesh, engine::Mesh& extrudedMesh,
                            std::span<const engine::WorldMatrix> extrusion, std::span<const Edge> edges,
                            bool invertFaces);

    static std::vector<Edge> BuildManifoldEdges(const engine::Mesh& mesh);  // the edges of the outline
    static std::vector<Edge> BuildEdges(size_t vertexCount, std::span<const uint32_t> triangles);
};
