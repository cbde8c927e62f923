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

// Triangles in the space of the object that shows them. A triangle is seen from the side where its corners
// run clockwise. Lists that are empty count as white, as the first bone and so on for every vertex.
class Mesh {
  public:
    Mesh() = default;
    ~Mesh();
    Mesh(const Mesh&) = delete;
    Mesh& operator=(const Mesh&) = delete;

    // Made from the outlines of content/<name>.json.
    static std::shared_ptr<const Mesh> Load(std::string_view contentName);
    // Lets another thread make it. True as soon as Load needn't wait for that.
    static bool Prepare(const std::string& contentName);

    std::string name;
    std::vector<Vector3> vertices;
    std::vector<Vector3> normals;
    std::vector<Vector2> texturePlaces;
    std::vector<Vector2> secondTexturePlaces;  // only water reads them
    std::vector<Color> colors;
    std::vector<float> glows;              // 1: no light or haze changes its color
    std::vector<float> secondBoneWeights;  // what the first bone leaves over
    std::vector<uint32_t> triangles;
    size_t seeThroughCorners = 0;  // so many at the end of the triangles hide nothing that is drawn later
    Box bounds;

    void Clear();
    void RecalculateNormals();  // smooth where triangles share a vertex
    void RecalculateBounds();
    void Upload() { m_IsNew = true; }  // after a change to a mesh that was drawn before

    // From 1, in the order in which meshes are first drawn: drawing sorts by it.
    uint32_t Number() const { return m_Number ? m_Number : m_Number = ++s_NumDrawn; }

  private:
    friend class MeshMemory;

    static inline uint32_t s_NumDrawn = 0;
    mutable uint32_t m_Number = 0;
    mutable bool m_IsNew = true;
    mutable uint32_t m_Buffers[2] = {};  // what the graphics device knows of it
};

}  // namespace engine
