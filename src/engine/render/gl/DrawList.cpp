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

// Identifies what can be drawn in one call: the same mesh with the same texture.
uint64_t LookOf(const Mesh* mesh, const Texture* texture) {
    return (uint64_t{mesh ? mesh->Number() : 0} << 32) | (texture ? texture->Number() : 0);
}

// Returns the planes between which a mesh is visible, if it has any.
std::optional<DrawList::Stage> StageOf(const MaterialValues& values) {
    static const int positions[] = {MaterialValues::IdOf("_Plane1Position"),
                                    MaterialValues::IdOf("_Plane2Position")};
    static const int normals[] = {MaterialValues::IdOf("_Plane1Normal"),
                                  MaterialValues::IdOf("_Plane2Normal")};
    static const int waterline = MaterialValues::IdOf("_Waterline"),
                     presence = MaterialValues::IdOf("_Presence");
    if (!values.FindVector(positions[0])) return std::nullopt;
    const Vector3 ends[] = {*values.FindVector(positions[0]), *values.FindVector(positions[1])};
    DrawList::Stage stage;
    for (const int i : {0, 1}) {
        Vector3 inwards = values.FindVector(normals[i])->Normalized();
        if (Dot(inwards, ends[1 - i] - ends[i]) < 0.0f) inwards = -inwards;
        stage.edges[i] = {inwards, -Dot(inwards, ends[i])};
    }
    constexpr float NoWater = -1e6f;
    stage.waterline = values.Get(waterline, NoWater);
    stage.presence = values.Get(presence, 1.0f);
    return stage;
}

}  // namespace

float DrawList::DistanceTo(Vector3 place) const {
    const Transform& pose = m_Camera->GetTransform();
    return Dot(place - pose.Position(), pose.Forward());
}

void DrawList::Begin(const Camera& camera) {
    m_Camera = &camera;
    m_Vertices.clear();
    m_NewPieces.clear();
    m_NewInstances.clear();
    m_NewIndices.clear();
}

void DrawList::AddMesh(const Mesh& mesh, const Material& material, const MaterialValues& values,
                       const WorldMatrix& bone, const WorldMatrix& secondBone) {
    static const int stress = MaterialValues::IdOf("_Stress");
    static const int colorBlind = MaterialValues::IdOf("_ColorBlind");
    static const int waveHeight = MaterialValues::IdOf("_Height");
    const auto value = [&](int id) { return values.Get(id, material.values.Get(id)); };
    Instance instance;
    instance.bones[0] = bone;
    instance.bones[1] = secondBone;
    instance.color = material.m_Color;
    // The alpha says how the mesh is lit, see Instance.
    instance.emission = material.m_EmissionColor.WithAlpha(material.m_IsLit ? m_Suns + m_Mist : 0.0f);
    const float load = std::min(value(stress), 1.0f);
    instance.stress = load > 0.0f ? load + 2.0f * value(colorBlind) : -1.0f;
    instance.isGrounded = material.m_IsLit ? m_IsGrounded : 0.0f;
    instance.textureScale = material.m_TextureScale;
    const Texture* texture = material.m_Texture.get();
    m_NewPieces.push_back({material.m_RenderQueue, 0, DistanceTo(bone.Position()), LookOf(&mesh, texture),
                           texture, &mesh, m_NewInstances.size(), 1, StageOf(values)});
    // Drawn twice; see Stage.
    if (m_NewPieces.back().stage && material.m_RenderQueue < FirstTransparentQueue) {
        m_NewPieces.back().queue = StageDepthQueue;
        m_NewPieces.push_back(m_NewPieces.back());
        m_NewPieces.back().queue = StageColorQueue;
    }
    if (material.m_IsWater) m_NewPieces.back().waveHeight = value(waveHeight);
    m_NewInstances.push_back(instance);
}

void DrawList::AddTriangles(const Texture* texture, const Layer& layer, const WorldVertex* vertices,
                            size_t vertexCount, const uint16_t* indices, size_t indexCount) {
    m_NewPieces.push_back({Material::Transparent, layer.order, DistanceTo(layer.place),
                           LookOf(nullptr, texture), texture, nullptr, m_NewIndices.size(), indexCount});
    const auto first = static_cast<uint32_t>(m_Vertices.size());
    for (size_t i = 0; i < indexCount; i++) m_NewIndices.push_back(first + indices[i]);
    m_Vertices.insert(m_Vertices.end(), vertices, vertices + vertexCount);
}

void DrawList::Arrange() {
    std::ranges::stable_sort(m_NewPieces, [](const Piece& a, const Piece& b) {
        if (a.queue != b.queue) return a.queue < b.queue;
        if (a.queue < FirstTransparentQueue) return a.look < b.look;
        // The farthest first, so a and b change places for the distance.
        return std::tie(a.order, b.distance, a.look) < std::tie(b.order, a.distance, b.look);
    });
    m_Pieces.clear();
    m_Instances.clear();
    m_Indices.clear();
    for (const Piece& piece : m_NewPieces) {
        const bool joins = !m_Pieces.empty() && m_Pieces.back().queue == piece.queue &&
                           m_Pieces.back().look == piece.look && m_Pieces.back().stage == piece.stage;
        if (joins) {
            m_Pieces.back().count += piece.count;
        } else {
            m_Pieces.push_back(piece);
            m_Pieces.back().first = piece.mesh ? m_Instances.size() : m_Indices.size();
        }
        if (piece.mesh) {
            m_Instances.push_back(m_NewInstances[piece.first]);
        } else {
            const auto from = m_NewIndices.begin() + static_cast<ptrdiff_t>(piece.first);
            m_Indices.insert(m_Indices.end(), from, from + static_cast<ptrdiff_t>(piece.count));
        }
    }
}

}  // namespace engine
