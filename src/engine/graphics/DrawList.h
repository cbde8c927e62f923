#pragma once

#include <cstddef>
#include <cstdint>
#include <unordered_map>
#include <vector>

#include "engine/Color.h"
#include "engine/Vector2.h"
#include "engine/Vector3.h"

namespace engine {

class Camera;
class MaterialValues;
class Mesh;
class Texture;
class Transform;
struct Material;

struct WorldVertex {
    Vector3 position;
    Vector2 texturePlace;
    Color color;
};

// All that one camera sees, gathered so that it reaches the graphics device in few pieces.
class DrawList {
  public:
    explicit DrawList(const Camera& camera) : m_Camera(camera) {}
    const Camera& GetCamera() const { return m_Camera; }

    // The second bone is the first again for a mesh that isn't stretched.
    void AddMesh(const Mesh& mesh, const Material& material, const MaterialValues& values,
                 const Transform& bone, const Transform& secondBone);

    // Triangles in the world that no light falls on.
    struct Layer {
        int order = 0;  // higher ones lie on top, and among equals the nearer ones
        Vector3 place;  // whose distance counts
    };
    void AddTriangles(const Texture* texture, const Layer& layer, const WorldVertex* vertices,
                      size_t vertexCount, const uint16_t* indices, size_t indexCount);

    static constexpr int FirstTransparentQueue = 2500;

    // What the graphics device reads for each mesh, in the order of the shader's attributes.
    struct Instance {
        float bones[2][3][4];  // rows that carry a point of the mesh into the world
        Color color;
        Color emission;  // its alpha: how much light counts
        float stress;
        float colorBlind;
        Vector2 textureScale;
    };
    struct Piece {
        int queue;
        int order;
        float distance;
        size_t look;  // equal for what can be drawn at once
        const Texture* texture;
        const Mesh* mesh;  // none for triangles
        size_t first;      // of the instances or indices
        size_t count;
    };
    // Solid things by what they look like, then the transparent ones from back to front; neighbours that can
    // be drawn at once are one.
    void Arrange();
    const std::vector<Piece>& Pieces() const { return m_Pieces; }
    const std::vector<Instance>& Instances() const { return m_Instances; }
    const std::vector<WorldVertex>& Vertices() const { return m_Vertices; }
    const std::vector<uint32_t>& Indices() const { return m_Indices; }

  private:
    float DistanceTo(Vector3 place) const;
    size_t LookOf(const Mesh* mesh, const Texture* texture);

    const Camera& m_Camera;
    std::vector<Piece> m_Pieces;
    std::vector<Instance> m_Instances;
    std::vector<WorldVertex> m_Vertices;
    std::vector<uint32_t> m_Indices;
    // Numbers in the order of their first appearance: the picture never depends on addresses.
    std::unordered_map<const void*, size_t> m_Numbers;
};

}  // namespace engine
