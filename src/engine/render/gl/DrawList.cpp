/*
 * Collects what a camera sees and orders it so that neighbors can share a draw call. Begin() has
 * to come first, because the Add functions measure distances from its camera. They fill the m_New
 * vectors, where each call refers to its instance or indices. SortAndBatch() sorts the calls and
 * copies their data in the same order, so that the data of a merged call lies in one piece.
 * Vertices aren't moved, because the indices point to them.
 */
#include "engine/render/gl/DrawList.h"

#include <algorithm>
#include <tuple>

#include "engine/math/Numbers.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Texture.h"
#include "engine/scene/Transform.h"

namespace engine {
namespace {

// The mesh is in the upper half and the texture in the lower, so sorting groups by mesh first.
// Mesh 2 with texture 3 gives 0x200000003. Texture numbers start at 1, which leaves 0 for none.
uint64_t BatchKeyOf(const Mesh* mesh, const Texture* texture) {
    return (uint64_t{mesh ? mesh->Number() : 0} << 32) | (texture ? texture->Number() : 0);
}

// Returns the planes between which a mesh is visible, if it has any.
std::optional<DrawList::CuttingPlanes> CuttingPlanesOf(const MaterialValues& values) {
    static const int positions[] = {MaterialValues::IdOf("_Plane1Position"),
                                    MaterialValues::IdOf("_Plane2Position")};
    static const int normals[] = {MaterialValues::IdOf("_Plane1Normal"),
                                  MaterialValues::IdOf("_Plane2Normal")};
    static const int waterline = MaterialValues::IdOf("_Waterline"),
                     presence = MaterialValues::IdOf("_Presence");
    // The first position decides: if it is set, the second one and both normals must be set too.
    if (!values.FindVector(positions[0])) return std::nullopt;
    const Vector3 ends[] = {*values.FindVector(positions[0]), *values.FindVector(positions[1])};
    DrawList::CuttingPlanes cuttingPlanes;
    for (const int i : {0, 1}) {
        Vector3 inwards = values.FindVector(normals[i])->Normalized();
        // Turns the normal towards the other plane, whichever way it was given. Planes at x = 0
        // and x = 10 get the offsets 0 and 10, so a point at x = 4 is 4 and 6 units inside.
        if (Dot(inwards, ends[1 - i] - ends[i]) < 0.0f) inwards = -inwards;
        cuttingPlanes.planes[i] = {inwards, -Dot(inwards, ends[i])};
    }
    // So far down that nothing is cut off.
    constexpr float NoWater = -1e6f;
    cuttingPlanes.waterline = values.Get(waterline, NoWater);
    cuttingPlanes.presence = values.Get(presence, 1.0f);
    return cuttingPlanes;
}

}  // namespace

// The depth along the view direction, not the length of the way; negative behind the camera.
float DrawList::DistanceTo(Vector3 position) const {
    const Transform& pose = m_Camera->GetTransform();
    return Dot(position - pose.Position(), pose.Forward());
}

void DrawList::Begin(const Camera& camera) {
    m_Camera = &camera;
    // AddTriangles() writes straight into this vector, so it is cleared here. SortAndBatch()
    // clears the other results.
    m_Vertices.clear();
    m_NewDrawCalls.clear();
    m_NewInstances.clear();
    m_NewIndices.clear();
}

void DrawList::AddMesh(const Mesh& mesh, const Material& material, const MaterialValues& values,
                       const WorldMatrix& bone, const WorldMatrix& secondBone) {
    static const int stress = MaterialValues::IdOf("_Stress");
    static const int colorBlind = MaterialValues::IdOf("_ColorBlind");
    static const int waveHeight = MaterialValues::IdOf("_Height");
    // The values passed in win over the material's.
    const auto value = [&](int id) { return values.Get(id, material.values.Get(id)); };
    Instance instance;
    instance.bones[0] = bone;
    instance.bones[1] = secondBone;
    instance.color = material.m_Color;
    // The alpha says how the mesh is lit, see Instance.
    instance.emission = material.m_EmissionColor.WithAlpha(material.m_IsLit ? m_Suns + m_Mist : 0.0f);
    // At most 1, so that the shader can separate the sum: a load of 0.5 becomes 2.5 if _ColorBlind
    // is 1.
    const float load = std::min(value(stress), 1.0f);
    instance.stress = load > 0.0f ? load + 2.0f * value(colorBlind) : -1.0f;
    instance.isGrounded = material.m_IsLit ? m_IsGrounded : 0.0f;
    instance.textureScale = material.m_TextureScale;
    const Texture* texture = material.m_Texture.get();
    m_NewDrawCalls.push_back({material.m_RenderQueue, 0, DistanceTo(bone.Position()),
                              BatchKeyOf(&mesh, texture), texture, &mesh, m_NewInstances.size(), 1,
                              CuttingPlanesOf(values)});
    // Drawn twice; see CuttingPlanes.
    if (m_NewDrawCalls.back().cuttingPlanes && material.m_RenderQueue < FirstTransparentQueue) {
        // Both calls refer to the same instance, which SortAndBatch() copies for each of them.
        m_NewDrawCalls.back().queue = FadingDepthQueue;
        m_NewDrawCalls.push_back(m_NewDrawCalls.back());
        m_NewDrawCalls.back().queue = FadingColorQueue;
    }
    if (material.m_IsWater) m_NewDrawCalls.back().waveHeight = value(waveHeight);
    m_NewInstances.push_back(instance);
}

void DrawList::AddTriangles(const Texture* texture, const Layer& layer, const WorldVertex* vertices,
                            size_t vertexCount, const uint16_t* indices, size_t indexCount) {
    m_NewDrawCalls.push_back({Material::Transparent, layer.order, DistanceTo(layer.position),
                              BatchKeyOf(nullptr, texture), texture, nullptr, m_NewIndices.size(),
                              indexCount});
    // Taken before the vertices are added. If there are already 100, the indices 0, 1, 2 become
    // 100, 101, 102.
    const auto first = static_cast<uint32_t>(m_Vertices.size());
    for (size_t i = 0; i < indexCount; i++) m_NewIndices.push_back(first + indices[i]);
    m_Vertices.insert(m_Vertices.end(), vertices, vertices + vertexCount);
}

void DrawList::SortAndBatch() {
    // Stable, so that equal calls stay in the order in which they were added.
    std::ranges::stable_sort(m_NewDrawCalls, [](const DrawCall& a, const DrawCall& b) {
        if (a.queue != b.queue) return a.queue < b.queue;
        if (a.queue < FirstTransparentQueue) return a.batchKey < b.batchKey;
        // The farthest first, so a and b are swapped for the distance.
        return std::tie(a.order, b.distance, a.batchKey) < std::tie(b.order, a.distance, b.batchKey);
    });
    m_DrawCalls.clear();
    m_Instances.clear();
    m_Indices.clear();
    for (const DrawCall& call : m_NewDrawCalls) {
        // Only neighbors merge, which keeps the order from back to front: the keys A, A, B, A
        // become three calls. A call holds one set of cutting planes, so these must match too.
        const bool canMerge = !m_DrawCalls.empty() && m_DrawCalls.back().queue == call.queue &&
                              m_DrawCalls.back().batchKey == call.batchKey &&
                              m_DrawCalls.back().cuttingPlanes == call.cuttingPlanes;
        if (canMerge) {
            m_DrawCalls.back().count += call.count;
        } else {
            m_DrawCalls.push_back(call);
            // The old index referred to the unsorted data.
            m_DrawCalls.back().first = call.mesh ? m_Instances.size() : m_Indices.size();
        }
        if (call.mesh) {
            // AddMesh() gives each call exactly one instance.
            m_Instances.push_back(m_NewInstances[call.first]);
        } else {
            const auto from = m_NewIndices.begin() + static_cast<ptrdiff_t>(call.first);
            m_Indices.insert(m_Indices.end(), from, from + static_cast<ptrdiff_t>(call.count));
        }
    }
}

}  // namespace engine
