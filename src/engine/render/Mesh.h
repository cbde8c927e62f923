#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Box.h"
#include "engine/math/Color.h"
#include "engine/math/Vector2.h"

namespace engine {

// Triangles in the local space of the object that shows them. The front of a triangle is the side from which
// its corners run clockwise. Lists that are empty have the same value for every vertex: white, no glow, only
// the first bone.
class Mesh {
  public:
    Mesh() = default;
    ~Mesh();
    Mesh(const Mesh&) = delete;
    Mesh& operator=(const Mesh&) = delete;

    // Makes a mesh from the recipe in content/<name>.json; see MeshRecipe.
    static std::shared_ptr<const Mesh> Load(std::string_view contentName);
    // Starts making the mesh on another thread. Returns true once Load can return it without waiting.
    static bool Preload(const std::string& contentName);

    std::string name;
    std::vector<Vector3> vertices;
    std::vector<Vector3> normals;
    std::vector<Vector2> uvs;   // texture coordinates
    std::vector<Vector2> uvs2;  // used only by water
    std::vector<Color> colors;
    std::vector<float> glows;  // from 0 to 1; at 1, neither light nor haze changes the color
    // From 0 to 1. The first bone has the rest; see SkinnedMeshRenderer.
    std::vector<float> secondBoneWeights;
    std::vector<uint32_t> triangles;
    // Number of corners at the end of `triangles` that are transparent, and so don't hide what is drawn
    // later.
    size_t transparentIndexCount = 0;
    Box bounds;

    void Clear();
    void RecalculateNormals();  // smooth between triangles that share a vertex
    void RecalculateBounds();
    void MarkDirty() { m_IsDirty = true; }  // call this after changing a mesh that may have been drawn

    // From 1, in the order in which meshes are first drawn: drawing sorts by it.
    uint32_t Number() const { return m_Number ? m_Number : m_Number = ++s_NumDrawn; }

  private:
    friend class GpuMeshes;

    static inline uint32_t s_NumDrawn = 0;
    mutable uint32_t m_Number = 0;
    mutable bool m_IsDirty = true;
    mutable std::vector<uint8_t> m_Prepared;  // the vertices to send, if another thread has made them
    mutable uint32_t m_Buffers[2] = {};       // handles of the copy: vertices, triangles
};

}  // namespace engine
