#include "engine/render/gl/GpuMeshes.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <array>
#include <cstddef>
#include <span>
#include <utility>
#include <vector>

#include "engine/render/Mesh.h"
#include "engine/render/gl/Graphics.h"

namespace engine {
namespace {

struct Vertex {
    Vector3 position;
    Vector3 normal;
    Vector2 uv;
    std::array<uint8_t, 4> color;
    float weight;
    Vector2 uv2;
    float glow;
};

template <class T>
T ItemOr(std::span<const T> list, size_t index, T otherwise) {
    return index < list.size() ? list[index] : otherwise;
}

std::array<uint8_t, 4> BytesOf(Color color) {
    return {ToByte(color.r), ToByte(color.g), ToByte(color.b), ToByte(color.a)};
}

// Writes the vertices from `first` to before `end` as the graphics device wants them.
void WriteVertices(const Mesh& mesh, size_t first, size_t end, Vertex* vertex) {
    // As locals, the lists have a size that stays the same in the loop. The compiler can't know that a mesh
    // isn't changed by writing a vertex.
    const std::span positions(mesh.vertices), normals(mesh.normals);
    const std::span uvs(mesh.uvs), uvs2(mesh.uvs2);
    const std::span colors(mesh.colors);
    const std::span weights(mesh.secondBoneWeights), glows(mesh.glows);
    Color color = Color::White();  // neighbours mostly have the same
    std::array<uint8_t, 4> bytes = BytesOf(color);
    for (size_t i = first; i < end; i++) {
        if (i < colors.size() && colors[i] != color) bytes = BytesOf(color = colors[i]);
        *vertex++ = {positions[i],
                     ItemOr(normals, i, Vector3(0.0f, 0.0f, -1.0f)),
                     ItemOr(uvs, i, Vector2()),
                     bytes,
                     ItemOr(weights, i, 0.0f),
                     ItemOr(uvs2, i, Vector2()),
                     ItemOr(glows, i, 0.0f)};
    }
}

// Sends the vertices to the bound buffer. They are put together piece by piece in memory that is small and
// always the same: new memory takes longer to get than to fill.
void UploadVertices(const Mesh& mesh) {
    constexpr size_t ChunkLength = 4096;
    static std::array<Vertex, ChunkLength> chunk;
    const size_t count = mesh.vertices.size();
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(count * sizeof(Vertex)), nullptr, GL_STATIC_DRAW);
    for (size_t first = 0; first < count; first += ChunkLength) {
        const size_t end = std::min(first + ChunkLength, count);
        WriteVertices(mesh, first, end, chunk.data());
        glBufferSubData(GL_ARRAY_BUFFER, static_cast<GLintptr>(first * sizeof(Vertex)),
                        static_cast<GLsizeiptr>((end - first) * sizeof(Vertex)), chunk.data());
    }
}

void SetAttribute(GLuint index, GLint count, GLenum type, size_t offset) {
    glEnableVertexAttribArray(index);
    glVertexAttribPointer(index, count, type, type == GL_UNSIGNED_BYTE, sizeof(Vertex),
                          reinterpret_cast<const void*>(offset));
}

}  // namespace

void GpuMeshes::Bind(const Mesh& mesh) {
    if (!mesh.m_Buffers[0]) glGenBuffers(2, mesh.m_Buffers);
    glBindBuffer(GL_ARRAY_BUFFER, mesh.m_Buffers[0]);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, mesh.m_Buffers[1]);
    if (mesh.m_IsDirty) {
        if (const std::vector<uint8_t> prepared = std::exchange(mesh.m_Prepared, {}); !prepared.empty())
            glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(prepared.size()), prepared.data(),
                         GL_STATIC_DRAW);
        else
            UploadVertices(mesh);
        glBufferData(GL_ELEMENT_ARRAY_BUFFER,
                     static_cast<GLsizeiptr>(mesh.triangles.size() * sizeof(uint32_t)), mesh.triangles.data(),
                     GL_STATIC_DRAW);
        mesh.m_IsDirty = false;
    }
    SetAttribute(0, 3, GL_FLOAT, offsetof(Vertex, position));
    SetAttribute(1, 3, GL_FLOAT, offsetof(Vertex, normal));
    SetAttribute(2, 2, GL_FLOAT, offsetof(Vertex, uv));
    SetAttribute(3, 4, GL_UNSIGNED_BYTE, offsetof(Vertex, color));
    SetAttribute(4, 1, GL_FLOAT, offsetof(Vertex, weight));
    // Attributes 5 to 13 belong to the instance.
    SetAttribute(14, 2, GL_FLOAT, offsetof(Vertex, uv2));
    SetAttribute(15, 1, GL_FLOAT, offsetof(Vertex, glow));
}

void GpuMeshes::PrepareUpload(const Mesh& mesh) {
    mesh.m_Prepared.resize(mesh.vertices.size() * sizeof(Vertex));
    WriteVertices(mesh, 0, mesh.vertices.size(), reinterpret_cast<Vertex*>(mesh.m_Prepared.data()));
}

void GpuMeshes::Release(const Mesh& mesh) {
    if (mesh.m_Buffers[0] && Graphics::IsRunning()) glDeleteBuffers(2, mesh.m_Buffers);
    mesh.m_Buffers[0] = mesh.m_Buffers[1] = 0;
}

}  // namespace engine
