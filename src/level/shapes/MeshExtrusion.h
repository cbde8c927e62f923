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

// Turns a flat mesh into a solid one: adds walls along its outline, and copies of the flat mesh at both ends.
// Used for custom shapes.
class MeshExtrusion {
  public:
    struct Edge {
        std::array<uint32_t, 2> vertexIndex{};  // in the order in which the first triangle lists them
        std::array<uint32_t, 2> faceIndex{};    // the triangles on both sides; equal if there is only one
    };

    // Extrudes by `distance` along the z axis.
    static void ExtrudeMesh(const engine::Mesh& srcMesh, engine::Mesh& extrudedMesh, float distance);
    // Extrudes along any path: walls connect the outline at each pose of `extrusion` with the outline at the
    // next. Calculates the normals, but not the bounds.
    static void ExtrudeMesh(const engine::Mesh& srcMesh, engine::Mesh& extrudedMesh,
                            std::span<const engine::WorldMatrix> extrusion, std::span<const Edge> edges,
                            bool invertFaces);

    static std::vector<Edge> BuildManifoldEdges(const engine::Mesh& mesh);  // the edges of its outline
    static std::vector<Edge> BuildEdges(size_t vertexCount, std::span<const uint32_t> triangles);
};
