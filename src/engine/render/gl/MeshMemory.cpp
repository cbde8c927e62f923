/*
 * Copies meshes into OpenGL buffers and describes their layout to the vertex shader. Bind() makes
 * the two buffers of a mesh at first use, and fills them while m_IsNew is set. VerticesOf() weaves
 * the separate lists of the mesh into one array of Vertex, whose offsets SetSource() then passes
 * on. Handles and the flag are kept in the mesh itself and change even though it is const.
 */
#include "engine/render/gl/MeshMemory.h"

#include <epoxy/gl.h>

#include <array>
#include <cstddef>
#include <span>
#include <vector>

#include "engine/render/Mesh.h"
#include "engine/render/gl/Graphics.h"

namespace engine {
namespace {

// The graphics device reads this layout byte for byte, so a changed member needs a matching
// SetSource() call in Bind().
struct Vertex {
    Vector3 position;
    Vector3 normal;
    Vector2 texturePlace;
    std::array<uint8_t, 4> color;
    float weight;
    Vector2 secondTexturePlace;
    float glow;
};

// Lists other than the positions may be empty or shorter than those; the missing items get the
// default.
template <class T>
T ItemOr(const std::vector<T>& list, size_t index, T otherwise) {
    return index < list.size() ? list[index] : otherwise;
}

std::array<uint8_t, 4> BytesOf(Color color) {
    return {ToByte(color.r), ToByte(color.g), ToByte(color.b), ToByte(color.a)};
}

// The result is valid until the next call. The memory is reused, because allocating it costs more than
// filling it.
std::span<const Vertex> VerticesOf(const Mesh& mesh) {
    // Being static, this ties the function to one thread at a time.
    static std::vector<Vertex> vertices;
    const size_t count = mesh.vertices.size();
    if (vertices.size() < count) vertices.resize(count);
    Color color = Color::White();  // neighbours mostly have the same
    std::array<uint8_t, 4> bytes = BytesOf(color);
    for (size_t i = 0; i < count; i++) {
        // A color is converted only if it differs from the one before. Vertices beyond the end of
        // the list keep the last bytes: without any colors all are white, and with two red ones
        // for four vertices all four are red.
        if (i < mesh.colors.size() && mesh.colors[i] != color) bytes = BytesOf(color = mesh.colors[i]);
        vertices[i] = {mesh.vertices[i],
                       ItemOr(mesh.normals, i, Vector3(0.0f, 0.0f, -1.0f)),
                       ItemOr(mesh.texturePlaces, i, Vector2()),
                       bytes,
                       ItemOr(mesh.secondBoneWeights, i, 0.0f),
                       ItemOr(mesh.secondTexturePlaces, i, Vector2()),
                       ItemOr(mesh.glows, i, 0.0f)};
    }
    // The vector may still have the length of a larger mesh, so the count limits the result.
    return {vertices.data(), count};
}

// `offset` counts from the start of the buffer bound to GL_ARRAY_BUFFER, so that must be bound
// before. Bytes are normalized, which makes 255 arrive as 1.0 in the shader; floats arrive as they
// are.
void SetSource(GLuint place, GLint count, GLenum type, size_t offset) {
    glEnableVertexAttribArray(place);
    glVertexAttribPointer(place, count, type, type == GL_UNSIGNED_BYTE, sizeof(Vertex),
                          reinterpret_cast<const void*>(offset));
}

}  // namespace

void MeshMemory::Bind(const Mesh& mesh) {
    if (!mesh.m_Buffers[0]) glGenBuffers(2, mesh.m_Buffers);
    glBindBuffer(GL_ARRAY_BUFFER, mesh.m_Buffers[0]);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, mesh.m_Buffers[1]);
    if (mesh.m_IsNew) {
        const std::span<const Vertex> vertices = VerticesOf(mesh);
        glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(vertices.size_bytes()), vertices.data(),
                     GL_STATIC_DRAW);
        glBufferData(GL_ELEMENT_ARRAY_BUFFER,
                     static_cast<GLsizeiptr>(mesh.triangles.size() * sizeof(uint32_t)), mesh.triangles.data(),
                     GL_STATIC_DRAW);
        mesh.m_IsNew = false;
    }
    // The attributes remember the buffer bound at this moment, so they are set again for each
    // mesh, even if nothing was sent.
    SetSource(0, 3, GL_FLOAT, offsetof(Vertex, position));
    SetSource(1, 3, GL_FLOAT, offsetof(Vertex, normal));
    SetSource(2, 2, GL_FLOAT, offsetof(Vertex, texturePlace));
    SetSource(3, 4, GL_UNSIGNED_BYTE, offsetof(Vertex, color));
    SetSource(4, 1, GL_FLOAT, offsetof(Vertex, weight));
    // Attributes 5 to 13 belong to the instance.
    SetSource(14, 2, GL_FLOAT, offsetof(Vertex, secondTexturePlace));
    SetSource(15, 1, GL_FLOAT, offsetof(Vertex, glow));
}

void MeshMemory::Release(const Mesh& mesh) {
    // Without a running context there is nothing to delete, and the handles are just forgotten.
    // Zeros make a second call harmless.
    if (mesh.m_Buffers[0] && Graphics::IsRunning()) glDeleteBuffers(2, mesh.m_Buffers);
    mesh.m_Buffers[0] = mesh.m_Buffers[1] = 0;
}

}  // namespace engine
