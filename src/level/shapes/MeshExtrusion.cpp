/*
 * Sweeps a flat mesh along a series of poses. The overload with a distance makes two poses, finds
 * the outline with BuildManifoldEdges and hands both to the general overload. That one clears the
 * target, appends the walls, then a cap at the first and the last pose, and calculates the normals
 * at the end, when the order of the corners is final. BuildEdges pairs the sides of the triangles,
 * and a side left with a single triangle belongs to the outline. Source and target must be
 * different meshes, because the target is cleared before the source is read.
 */
#include "level/shapes/MeshExtrusion.h"

#include <algorithm>

#include "engine/render/Mesh.h"

using engine::Mesh;
using engine::Vector2;
using engine::Vector3;
using engine::WorldMatrix;

namespace {

// Each row of the matrix yields one coordinate: its first three numbers turn and scale the point,
// and the fourth is added as a shift.
Vector3 Transformed(const WorldMatrix& matrix, Vector3 point) {
    const auto along = [&](const float(&row)[4]) {
        return Dot(Vector3(row[0], row[1], row[2]), point) + row[3];
    };
    return {along(matrix.rows[0]), along(matrix.rows[1]), along(matrix.rows[2])};
}

// A mesh may have fewer UVs than vertices. The default fills the gap, so that the solid gets
// exactly one UV per vertex.
Vector2 UvOf(const Mesh& mesh, size_t vertex) {
    return vertex < mesh.uvs.size() ? mesh.uvs[vertex] : Vector2();
}

// Neighbouring walls don't share vertices, so that each wall is lit as a flat face.
void AddWalls(const Mesh& face, Mesh& solid, std::span<const WorldMatrix> poses,
              std::span<const MeshExtrusion::Edge> edges) {
    // Each edge adds two vertices per pose, so the same vertex at the next pose lies this much
    // further on. With 4 edges that is 8: the second edge starts at 2 in the first pose and at 10
    // in the next.
    const auto perPose = static_cast<uint32_t>(2 * edges.size());
    // At least 1, so that a single pose doesn't divide by zero. With three poses, the second UV
    // coordinate is 0, 0.5 and 1.
    const auto steps = static_cast<float>(std::max<size_t>(poses.size() - 1, 1));
    for (size_t i = 0; i < poses.size(); i++) {
        for (const MeshExtrusion::Edge& edge : edges) {
            // `next` will be the same vertex at the next pose.
            const auto current = static_cast<uint32_t>(solid.vertices.size()), next = current + perPose;
            for (const uint32_t vertex : edge.vertexIndex) {
                solid.vertices.push_back(Transformed(poses[i], face.vertices[vertex]));
                solid.uvs.emplace_back(UvOf(face, vertex).x, static_cast<float>(i) / steps);
            }
            // The last pose has no next one to connect to. For the others, `next` points to
            // vertices that a later round of the outer loop adds.
            if (i + 1 < poses.size())
                solid.triangles.insert(solid.triangles.end(),
                                       {current, next, current + 1, next, next + 1, current + 1});
        }
    }
}

// The cap gets its own copy of the vertices, so its normals stay separate from those of the walls.
// `first` shifts the indices of the flat mesh to that copy.
void AddCap(const Mesh& face, Mesh& solid, const WorldMatrix& pose, std::array<size_t, 3> cornerOrder) {
    const auto first = static_cast<uint32_t>(solid.vertices.size());
    for (size_t i = 0; i < face.vertices.size(); i++) {
        solid.vertices.push_back(Transformed(pose, face.vertices[i]));
        solid.uvs.push_back(UvOf(face, i));
    }
    for (size_t i = 0; i + 2 < face.triangles.size(); i += 3)
        for (const size_t corner : cornerOrder) solid.triangles.push_back(first + face.triangles[i + corner]);
}

// Calls `visit(from, to, triangle)` for each side of each triangle, in the triangle's direction.
template <class Visit>
void ForEachSide(std::span<const uint32_t> triangles, Visit visit) {
    // The division drops an incomplete triangle at the end of the list.
    for (uint32_t face = 0; face < triangles.size() / 3; face++) {
        const auto corners = triangles.subspan(3 * face, 3);
        // (i + 2) % 3 is the corner before i, so the triangle 4, 7, 9 gives the sides 9-4, 4-7 and
        // 7-9.
        for (size_t i = 0; i < 3; i++) visit(corners[(i + 2) % 3], corners[i], face);
    }
}

}  // namespace

void MeshExtrusion::ExtrudeMesh(const Mesh& srcMesh, Mesh& extrudedMesh, float distance) {
    const auto movedBy = [](float z) { return WorldMatrix{{{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, z}}}; };
    const std::array extrusion{movedBy(0.0f), movedBy(distance)};
    ExtrudeMesh(srcMesh, extrudedMesh, extrusion, BuildManifoldEdges(srcMesh), false);
}

void MeshExtrusion::ExtrudeMesh(const Mesh& srcMesh, Mesh& extrudedMesh,
                                std::span<const WorldMatrix> extrusion, std::span<const Edge> edges,
                                bool invertFaces) {
    extrudedMesh.Clear();
    extrudedMesh.name = "extruded";
    // Without a pose there is nothing to build: front() would be invalid and size() - 1 would wrap
    // around. The target stays empty.
    if (extrusion.empty()) return;
    // A square of 4 vertices and 2 triangles with 4 edges and 2 poses needs 2 * 4 * 2 + 2 * 4 = 24
    // vertices and 6 * 4 * 1 + 2 * 6 = 36 indices.
    const size_t vertexCount = 2 * edges.size() * extrusion.size() + 2 * srcMesh.vertices.size();
    std::vector<uint32_t>& triangles = extrudedMesh.triangles;
    extrudedMesh.vertices.reserve(vertexCount);
    extrudedMesh.uvs.reserve(vertexCount);
    triangles.reserve(6 * edges.size() * (extrusion.size() - 1) + 2 * srcMesh.triangles.size());

    AddWalls(srcMesh, extrudedMesh, extrusion, edges);
    // The order 1, 2, 0 keeps the direction of a triangle, and 0, 2, 1 reverses it, so the two
    // caps face opposite ways.
    AddCap(srcMesh, extrudedMesh, extrusion.front(), {1, 2, 0});
    AddCap(srcMesh, extrudedMesh, extrusion.back(), {0, 2, 1});
    // Swapping two corners reverses a triangle. This has to come before the normals are
    // calculated.
    for (size_t i = 0; invertFaces && i < triangles.size(); i += 3) std::swap(triangles[i], triangles[i + 1]);
    extrudedMesh.RecalculateNormals();
}

std::vector<MeshExtrusion::Edge> MeshExtrusion::BuildManifoldEdges(const Mesh& mesh) {
    std::vector<Edge> edges = BuildEdges(mesh.vertices.size(), mesh.triangles);
    // The triangles 0, 1, 2 and 0, 2, 3 form a square with five edges. The diagonal 0-2 has two
    // different faces and is dropped, and the four outer edges remain.
    std::erase_if(edges, [](const Edge& edge) { return edge.faceIndex[0] != edge.faceIndex[1]; });
    return edges;
}

// Two neighbouring triangles list their common side in opposite directions. So the first pass creates an edge
// for each side that leads to a higher vertex. The second pass matches the other sides with these edges, and
// creates edges for those without a match.
std::vector<MeshExtrusion::Edge> MeshExtrusion::BuildEdges(size_t vertexCount,
                                                           std::span<const uint32_t> triangles) {
    std::vector<Edge> edges;
    edges.reserve(triangles.size());
    // For each vertex, the numbers of the first-pass edges that start there. Each index in
    // `triangles` must be below vertexCount.
    std::vector<std::vector<size_t>> startingAt(vertexCount);
    ForEachSide(triangles, [&](uint32_t from, uint32_t to, uint32_t face) {
        if (from >= to) return;
        startingAt[from].push_back(edges.size());
        edges.push_back({{from, to}, {face, face}});
    });
    ForEachSide(triangles, [&](uint32_t from, uint32_t to, uint32_t face) {
        if (from <= to) return;
        for (const size_t number : startingAt[to]) {
            Edge& partner = edges[number];
            // An edge with two different faces is already taken. A third triangle on the same side
            // therefore gets an edge of its own.
            if (partner.vertexIndex[1] != from || partner.faceIndex[0] != partner.faceIndex[1]) continue;
            partner.faceIndex[1] = face;
            return;
        }
        edges.push_back({{from, to}, {face, face}});
    });
    return edges;
}
