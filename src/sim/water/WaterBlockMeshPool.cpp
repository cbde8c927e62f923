/*
 * Hands out copies of the template's mesh, shared by all callers that ask for the same index below
 * MAX_MESHES. GetMesh runs Init on its first call. AllocateMesh doesn't, and gives a mesh without
 * geometry as long as m_OriginalMesh is null.
 */
#include "sim/water/WaterBlockMeshPool.h"

#include "engine/core/Assert.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/SceneObject.h"
#include "foundation/Prefabs.h"
#include "sim/water/WaterBlock.h"

void WaterBlockMeshPool::Init() {
    const engine::SceneObject* prefab = Prefabs::Instance().m_WaterBlock;
    m_OriginalMesh = prefab ? prefab->Get<WaterBlock>()->m_MeshRenderer->m_Mesh.Get() : nullptr;
    // The list gets its full size at once, so a list that isn't empty tells GetMesh that Init has
    // run.
    m_Meshes.assign(MAX_MESHES, nullptr);
}

// Segments are created when they are first needed, as few levels need more than twenty.
std::shared_ptr<const engine::Mesh> WaterBlockMeshPool::GetMesh(int index) {
    ASSERT(index >= 0);
    if (m_Meshes.empty()) Init();
    // From index 500 on, each call makes a new mesh that isn't kept.
    if (index >= MAX_MESHES) return AllocateMesh(index);
    auto& pooled = m_Meshes[static_cast<size_t>(index)];
    if (!pooled) pooled = AllocateMesh(index);
    return pooled;
}

std::shared_ptr<const engine::Mesh> WaterBlockMeshPool::AllocateMesh(int index) {
    auto mesh = std::make_shared<engine::Mesh>();
    mesh->name = "mesh";
    if (!m_OriginalMesh) return mesh;
    mesh->vertices = m_OriginalMesh->vertices;
    // Segments are 2 units apart, so index 3 moves each vertex 6 to the right.
    for (engine::Vector3& vertex : mesh->vertices) vertex.x += 2.0f * static_cast<float>(index);
    mesh->triangles = m_OriginalMesh->triangles;
    mesh->uvs = m_OriginalMesh->uvs;
    mesh->normals = m_OriginalMesh->normals;
    mesh->colors = m_OriginalMesh->colors;
    return mesh;
}
