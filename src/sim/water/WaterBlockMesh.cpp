#include "sim/water/WaterBlockMesh.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <functional>
#include <map>
#include <span>
#include <string>
#include <vector>

#include "engine/core/Dice.h"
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
float OneTo99(engine::Dice& dice) {
    return static_cast<float>(dice.Below(99) + 1);
}

// Chooses how strongly each vertex sways: on the ground not at all, and equally for vertices in the same
// place, because the surface would tear otherwise.
void ChooseSway(Mesh& mesh, engine::Dice& dice) {
    std::map<std::array<int, 3>, float> swayAt;
    for (const Vector3 vertex : mesh.vertices) {
        const std::array place{engine::RoundToInt(vertex.x), engine::RoundToInt(vertex.y),
                               engine::RoundToInt(vertex.z)};
        const float sway = swayAt.try_emplace(place, OneTo99(dice) * 0.001f).first->second;
        mesh.secondTexturePlaces.emplace_back(vertex.y < 0.001f ? 0.0f : sway, 1.0f);
    }
}

// Lets each triangle of the surface glint at a different time. The walls don't glint.
void ChooseGlint(Mesh& mesh, engine::Dice& dice) {
    const float top = std::max(mesh.bounds.Max().y, 0.0f);
    const auto isOnTop = [&](uint32_t vertex) { return mesh.vertices[vertex].y >= top - 0.001f; };
    for (size_t i = 0; i + 2 < mesh.triangles.size(); i += 3) {
        const auto corners = std::span(mesh.triangles).subspan(i, 3);
        const float glint = std::ranges::all_of(corners, isOnTop) ? OneTo99(dice) * 0.01f : 0.0f;
        for (const uint32_t corner : corners) mesh.secondTexturePlaces[corner].y = glint;
    }
}

// Extends the water into the banks. Cliffs are rough, and there would be gaps in front of them otherwise.
void ReachIntoBanks(Mesh& mesh) {
    constexpr float Reach = 0.6f;
    const float left = mesh.bounds.Min().x, right = mesh.bounds.Max().x;
    for (Vector3& vertex : mesh.vertices) {
        if (vertex.x < left + 0.01f) vertex.x -= Reach;
        if (vertex.x > right - 0.01f) vertex.x += Reach;
    }
}

// Water is transparent, so far triangles have to be drawn before near ones.
void SortFromFar(Mesh& mesh) {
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
    SortFromFar(*mesh);
    ReachIntoBanks(*mesh);
    TranslateMeshVerts(*mesh, height);
    return mesh;
}

void WaterBlockMesh::SetUVs(Mesh& mesh, float width) {
    constexpr float LeftEdge = -1.0f;      // of the first segment
    constexpr float TextureDepth = 32.0f;  // metres that the texture covers from front to back
    for (const Vector3 vertex : mesh.vertices)
        mesh.texturePlaces.emplace_back((vertex.x - LeftEdge) / width, vertex.z / TextureDepth);
    engine::Dice dice;
    ChooseSway(mesh, dice);
    ChooseGlint(mesh, dice);
}

// Moves the bottom of the mesh, so that the water is `height` deep.
void WaterBlockMesh::TranslateMeshVerts(Mesh& mesh, float height) {
    const float bottom = mesh.bounds.Min().y;
    for (Vector3& vertex : mesh.vertices)
        if (vertex.y < bottom + 0.01f) vertex.y = DEFAULT_HEIGHT - height;
    mesh.RecalculateBounds();
}
