#include "sim/water/WaterBlockMesh.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <functional>
#include <map>
#include <span>
#include <string>
#include <vector>

#include "engine/core/Random.h"
#include "engine/math/Numbers.h"
#include "engine/render/Mesh.h"
#include "sim/water/WaterBlockMeshPool.h"

using engine::Mesh;
using engine::Vector3;

namespace {

void AppendSegment(Mesh& mesh, const Mesh& segment) {
    const auto first = static_cast<uint32_t>(mesh.vertices.size());
    mesh.vertices.insert(mesh.vertices.end(), segment.vertices.begin(), segment.vertices.end());
    mesh.normals.insert(mesh.normals.end(), segment.normals.begin(), segment.normals.end());
    mesh.colors.insert(mesh.colors.end(), segment.colors.begin(), segment.colors.end());
    for (const uint32_t corner : segment.triangles) mesh.triangles.push_back(first + corner);
}

// Never 0, which means that a vertex doesn't sway or glint.
float OneTo99(engine::Random& random) {
    return static_cast<float>(random.Below(99) + 1);
}

// Chooses how strongly each vertex sways: on the ground not at all, and equally for vertices in the same
// place, because the surface would tear otherwise.
void ChooseSway(Mesh& mesh, engine::Random& random) {
    std::map<std::array<int, 3>, float> swayAt;
    for (const Vector3 vertex : mesh.vertices) {
        const std::array position{engine::RoundToInt(vertex.x), engine::RoundToInt(vertex.y),
                                  engine::RoundToInt(vertex.z)};
        const float sway = swayAt.try_emplace(position, OneTo99(random) * 0.001f).first->second;
        mesh.uvs2.emplace_back(vertex.y < 0.001f ? 0.0f : sway, 1.0f);
    }
}

// Lets each triangle of the surface glint at a different time. The walls don't glint.
void ChooseGlint(Mesh& mesh, engine::Random& random) {
    const float top = std::max(mesh.bounds.Max().y, 0.0f);
    const auto isOnTop = [&](uint32_t vertex) { return mesh.vertices[vertex].y >= top - 0.001f; };
    for (size_t i = 0; i + 2 < mesh.triangles.size(); i += 3) {
        const auto corners = std::span(mesh.triangles).subspan(i, 3);
        const float glint = std::ranges::all_of(corners, isOnTop) ? OneTo99(random) * 0.01f : 0.0f;
        for (const uint32_t corner : corners) mesh.uvs2[corner].y = glint;
    }
}

// Extends the water into the banks. Cliffs are rough, and there would be gaps in front of them otherwise.
void ExtendIntoBanks(Mesh& mesh) {
    constexpr float Extension = 0.6f;
    const float left = mesh.bounds.Min().x, right = mesh.bounds.Max().x;
    for (Vector3& vertex : mesh.vertices) {
        if (vertex.x < left + 0.01f) vertex.x -= Extension;
        if (vertex.x > right - 0.01f) vertex.x += Extension;
    }
}

// Water is transparent, so far triangles have to be drawn before near ones.
void SortBackToFront(Mesh& mesh) {
    std::vector<std::array<uint32_t, 3>> faces(mesh.triangles.size() / 3);
    for (size_t i = 0; i < mesh.triangles.size(); i++) faces[i / 3][i % 3] = mesh.triangles[i];
    std::ranges::stable_sort(faces, std::greater(), [&](const std::array<uint32_t, 3>& face) {
        return mesh.vertices[face[0]].z + mesh.vertices[face[1]].z + mesh.vertices[face[2]].z;
    });
    for (size_t i = 0; i < mesh.triangles.size(); i++) mesh.triangles[i] = faces[i / 3][i % 3];
}

}  // namespace

std::shared_ptr<Mesh> WaterBlockMesh::Create(float width, float height) {
    const int segments = std::max(engine::ToInt(std::ceil(width / 2.0f)), 1);
    auto mesh = std::make_shared<Mesh>();
    mesh->name = "combinedMesh" + std::to_string(segments);
    for (int i = 0; i < segments; i++) AppendSegment(*mesh, *WaterBlockMeshPool::GetMesh(i));
    mesh->RecalculateBounds();
    SetUVs(*mesh, 2.0f * static_cast<float>(segments));
    SortBackToFront(*mesh);
    ExtendIntoBanks(*mesh);
    TranslateMeshVerts(*mesh, height);
    return mesh;
}

void WaterBlockMesh::SetUVs(Mesh& mesh, float width) {
    constexpr float LeftEdge = -1.0f;      // of the first segment
    constexpr float TextureDepth = 32.0f;  // metres that the texture covers from front to back
    for (const Vector3 vertex : mesh.vertices)
        mesh.uvs.emplace_back((vertex.x - LeftEdge) / width, vertex.z / TextureDepth);
    engine::Random random;
    ChooseSway(mesh, random);
    ChooseGlint(mesh, random);
}

// Moves the bottom of the mesh, so that the water is `height` deep.
void WaterBlockMesh::TranslateMeshVerts(Mesh& mesh, float height) {
    const float bottom = mesh.bounds.Min().y;
    for (Vector3& vertex : mesh.vertices)
        if (vertex.y < bottom + 0.01f) vertex.y = DEFAULT_HEIGHT - height;
    mesh.RecalculateBounds();
}
