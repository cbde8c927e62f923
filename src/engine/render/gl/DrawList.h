#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <optional>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Vector2.h"
#include "engine/math/Vector3.h"
#include "engine/math/WorldMatrix.h"

namespace engine {

class Camera;
class MaterialValues;
class Mesh;
class Texture;
struct Material;

struct WorldVertex {
    Vector3 position;
    Vector2 texturePlace;
    Color color;
};

// All that one camera sees, gathered so that it reaches the graphics device in few pieces.
class DrawList {
  public:
    void Begin(const Camera& camera);  // keeps the memory of the last image
    const Camera& GetCamera() const { return *m_Camera; }

    // Whether the second sun reaches the meshes that are added from now on.
    void SetInSecondSun(bool isIn) { m_Suns = isIn ? 2.0f : 1.0f; }
    void SetInMist(bool isIn) { m_Mist = isIn ? 4.0f : 0.0f; }  // likewise
    // Whether they reach down to the landscape's end.
    void SetGrounded(bool isGrounded) { m_IsGrounded = isGrounded ? 1.0f : 0.0f; }

    // The second bone is the first again for a mesh that isn't stretched.
    void AddMesh(const Mesh& mesh, const Material& material, const MaterialValues& values,
                 const WorldMatrix& bone, const WorldMatrix& secondBone);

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
        WorldMatrix bones[2];
        Color color;
        Color emission;     // its alpha: how many of the two suns reach it, plus 4 where the mist does
        float stressColor;  // parts of a whole number (see the shader); negative: its own look
        float isGrounded;
        Vector2 textureScale;
    };
    // Some things are seen only between two edges, and each part of them fades as it comes near one. They are
    // drawn after the water, first their depth and then their color: so what shines through is never their
    // inside.
    struct Stage {
        struct Edge {
            Vector3 inwards;  // of length 1
            float offset;     // Dot(inwards, place) + offset is how far inside a place is
            bool operator==(const Edge&) const = default;
        };
        std::array<Edge, 2> edges;
        float waterline;  // nothing below is seen
        float presence;   // of all of it
        bool operator==(const Stage&) const = default;
    };
    static constexpr float FadingWay = 2.0f;
    static constexpr int StageDepthQueue = 2910, StageColorQueue = 2911;

    struct Piece {
        int queue;
        int order;
        float distance;
        uint64_t look;  // equal for what can be drawn at once
        const Texture* texture;
        const Mesh* mesh;  // none for triangles
        size_t first;      // of the instances or indices
        size_t count;
        std::optional<Stage> stage = {};       // while some of it fades
        std::optional<float> waveHeight = {};  // for water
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

    const Camera* m_Camera = nullptr;
    float m_Suns = 1.0f;
    float m_Mist = 0.0f;
    float m_IsGrounded = 0.0f;
    std::vector<Piece> m_Pieces;
    std::vector<Instance> m_Instances;
    std::vector<WorldVertex> m_Vertices;
    std::vector<uint32_t> m_Indices;
    // As they came, before they are arranged.
    std::vector<Piece> m_NewPieces;
    std::vector<Instance> m_NewInstances;
    std::vector<uint32_t> m_NewIndices;
};

}  // namespace engine
