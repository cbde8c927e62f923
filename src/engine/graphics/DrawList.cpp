/*
 * Collects what a camera sees as pieces, each of which refers to a range of instances or indices.
 * AddMesh() and AddTriangles() append the data in any order. Arrange() comes after them: it sorts
 * the pieces, rebuilds both arrays in the same order and joins neighbours with the same look into
 * one range.
 */
#include "engine/graphics/DrawList.h"

#include <algorithm>
#include <tuple>

#include "engine/Camera.h"
#include "engine/Material.h"
#include "engine/Mesh.h"
#include "engine/Transform.h"

namespace engine {
namespace {

// The scaled axes and the position become the columns. With an x axis of (1, 0, 0), a scale of 2
// and a position of (5, 0, 0), the first row is 2, 0, 0, 5 and takes x = 1 to 7.
void WriteRows(float (&rows)[3][4], const Transform& pose) {
    const Vector3 position = pose.Position();
    const Vector3 scale = pose.Scale();
    const Vector3 x = pose.Right() * scale.x, y = pose.Up() * scale.y, z = pose.Forward() * scale.z;
    const Vector3 columns[] = {x, y, z, position};
    for (int i = 0; i < 4; i++) {
        rows[0][i] = columns[i].x;
        rows[1][i] = columns[i].y;
        rows[2][i] = columns[i].z;
    }
}

}  // namespace

// Measures depth along the view direction, not the straight distance, so a place behind the camera
// gets a negative number.
float DrawList::DistanceTo(Vector3 place) const {
    const Transform& pose = m_Camera.GetTransform();
    return Dot(place - pose.Position(), pose.Forward());
}

// The mesh's number fills the upper 32 bits, the texture's the lower ones, and 0 means none. So
// triangles never share a look with a mesh.
size_t DrawList::LookOf(const Mesh* mesh, const Texture* texture) {
    const auto number = [&](const void* thing) {
        return thing ? m_Numbers.emplace(thing, m_Numbers.size() + 1).first->second : 0;
    };
    return (number(mesh) << 32) + number(texture);
}

void DrawList::AddMesh(const Mesh& mesh, const Material& material, const MaterialValues& values,
                       const Transform& bone, const Transform& secondBone) {
    static const int stress = MaterialValues::IdOf("_Stress");
    static const int colorBlind = MaterialValues::IdOf("_ColorBlind");
    const auto value = [&](int id) { return values.Get(id, material.values.Get(id)); };
    Instance instance;
    WriteRows(instance.bones[0], bone);
    // The same object for both bones means the same rows, so the 12 floats are copied instead of
    // computed again.
    if (&secondBone == &bone)
        std::copy_n(&instance.bones[0][0][0], 12, &instance.bones[1][0][0]);
    else
        WriteRows(instance.bones[1], secondBone);
    instance.color = material.m_Color;
    instance.emission = material.m_EmissionColor.WithAlpha(material.m_IsLit ? 1.0f : 0.0f);
    instance.stress = value(stress);
    instance.colorBlind = value(colorBlind);
    instance.textureScale = material.m_TextureScale;
    const Texture* texture = material.m_Texture.get();
    // The piece must be added before its instance, since the size of m_Instances is then the index
    // of the new one.
    m_Pieces.push_back({material.m_RenderQueue, 0, DistanceTo(bone.Position()), LookOf(&mesh, texture),
                        texture, &mesh, m_Instances.size(), 1});
    m_Instances.push_back(instance);
}

void DrawList::AddTriangles(const Texture* texture, const Layer& layer, const WorldVertex* vertices,
                            size_t vertexCount, const uint16_t* indices, size_t indexCount) {
    m_Pieces.push_back({Material::Transparent, layer.order, DistanceTo(layer.place), LookOf(nullptr, texture),
                        texture, nullptr, m_Indices.size(), indexCount});
    // The caller's indices count from its own first vertex. If the list already holds 4 vertices,
    // 0, 1, 2 become 4, 5, 6.
    const auto first = static_cast<uint32_t>(m_Vertices.size());
    for (size_t i = 0; i < indexCount; i++) m_Indices.push_back(first + indices[i]);
    m_Vertices.insert(m_Vertices.end(), vertices, vertices + vertexCount);
}

void DrawList::Arrange() {
    std::stable_sort(m_Pieces.begin(), m_Pieces.end(), [](const Piece& a, const Piece& b) {
        if (a.queue != b.queue) return a.queue < b.queue;
        if (a.queue < FirstTransparentQueue) return a.look < b.look;
        // The distances are swapped to put the farther piece first: at equal order, 8 comes before
        // 3.
        return std::tie(a.order, b.distance, a.look) < std::tie(b.order, a.distance, b.look);
    });
    std::vector<Instance> instances;
    std::vector<uint32_t> indices;
    instances.reserve(m_Instances.size());
    indices.reserve(m_Indices.size());
    std::vector<Piece> joined;
    for (Piece piece : m_Pieces) {
        const size_t first = piece.first;
        if (piece.mesh) {
            piece.first = instances.size();
            instances.push_back(m_Instances[first]);
        } else {
            piece.first = indices.size();
            const auto from = m_Indices.begin() + static_cast<ptrdiff_t>(first);
            indices.insert(indices.end(), from, from + static_cast<ptrdiff_t>(piece.count));
        }
        // Joining needs only a larger count, because the data of neighbours was just copied one
        // after the other. Vertices stay where they are, as the indices refer to their positions.
        const bool joins =
            !joined.empty() && joined.back().queue == piece.queue && joined.back().look == piece.look;
        if (joins)
            joined.back().count += piece.count;
        else
            joined.push_back(piece);
    }
    m_Pieces = std::move(joined);
    m_Instances = std::move(instances);
    m_Indices = std::move(indices);
}

}  // namespace engine
