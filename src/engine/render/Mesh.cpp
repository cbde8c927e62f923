#include "engine/render/Mesh.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <future>
#include <map>
#include <utility>

#include "engine/content/Content.h"
#include "engine/core/Worker.h"
#include "engine/render/gl/GpuMeshes.h"
#include "engine/render/recipes/MeshRecipe.h"

namespace engine {

namespace {

std::shared_ptr<const Mesh> Make(std::string_view contentName) {
    const auto recipe = LoadAsset<MeshRecipe>(contentName);
    if (!recipe) return nullptr;
    auto mesh = std::make_shared<Mesh>();
    mesh->name = contentName;
    recipe->Make(*mesh);
    mesh->vertices.shrink_to_fit();
    mesh->normals.shrink_to_fit();
    mesh->uvs.shrink_to_fit();
    mesh->colors.shrink_to_fit();
    mesh->glows.shrink_to_fit();
    return mesh;
}

// Meshes that other threads are making for this thread, by their content names.
thread_local std::map<std::string, std::future<std::shared_ptr<const Mesh>>, std::less<>> preparedMeshes;

class MeshWorkers {
  public:
    // The jobs read these static types and the log, and may still run when the program ends. Statics are
    // destroyed in reverse order, so all of them have to exist before the workers do. The log does: the game
    // uses it from its start.
    MeshWorkers() { MeshRecipe::StaticType(), MeshPart::StaticType(), CliffLedge::StaticType(); }

    std::future<std::shared_ptr<const Mesh>> MakeAsync(const std::string& contentName) {
        return m_Workers[m_Next++ % m_Workers.size()].Run([contentName] {
            const ThreadLocalAssets assets;
            const std::shared_ptr<const Mesh> mesh = Make(contentName);
            if (mesh) GpuMeshes::PrepareUpload(*mesh);
            return mesh;
        });
    }

  private:
    std::array<Worker, 3> m_Workers;
    size_t m_Next = 0;
};

}  // namespace

Mesh::~Mesh() {
    GpuMeshes::Release(*this);
}

std::shared_ptr<const Mesh> Mesh::Load(std::string_view contentName) {
    const auto prepared = preparedMeshes.find(contentName);
    return prepared == preparedMeshes.end() ? Make(contentName)
                                            : preparedMeshes.extract(prepared).mapped().get();
}

bool Mesh::Preload(const std::string& contentName) {
    if (FindAsset(typeid(Mesh), contentName)) return true;
    static MeshWorkers workers;
    auto& mesh = preparedMeshes[contentName];
    if (!mesh.valid()) mesh = workers.MakeAsync(contentName);
    return mesh.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}

void Mesh::Clear() {
    vertices.clear();
    normals.clear();
    uvs.clear();
    uvs2.clear();
    colors.clear();
    glows.clear();
    secondBoneWeights.clear();
    transparentIndexCount = 0;
    triangles.clear();
    bounds = {};
    MarkDirty();
}

void Mesh::RecalculateNormals() {
    normals.assign(vertices.size(), Vector3());
    for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
        const uint32_t* corner = &triangles[i];
        const Vector3 a = vertices[corner[0]];
        // This normal's length is twice the triangle's area, so larger triangles count more.
        const Vector3 normal = Cross(vertices[corner[1]] - a, vertices[corner[2]] - a);
        for (int k = 0; k < 3; k++) normals[corner[k]] += normal;
    }
    for (Vector3& normal : normals) {
        const float length = normal.Length();
        if (length > 0.0f) normal *= 1.0f / length;
    }
}

void Mesh::RecalculateBounds() {
    Vector3 low = vertices.empty() ? Vector3() : vertices.front(), high = low;
    for (const Vector3 vertex : vertices) {
        low = {std::min(low.x, vertex.x), std::min(low.y, vertex.y), std::min(low.z, vertex.z)};
        high = {std::max(high.x, vertex.x), std::max(high.y, vertex.y), std::max(high.z, vertex.z)};
    }
    bounds = Box::FromCorners(low, high);
}

}  // namespace engine
