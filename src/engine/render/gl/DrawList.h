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

// A corner of a triangle for DrawList::AddTriangles, in world coordinates.
struct WorldVertex {
    Vector3 position;
    Vector2 uv;
    Color color;
};

// Everything that one camera sees, sorted so that it can be drawn in few calls.
class DrawList {
  public:
    void Begin(const Camera& camera);  // forgets the last image, but keeps its memory
    const Camera& GetCamera() const { return *m_Camera; }

    // The Set functions apply to all meshes that are added afterwards: whether the second sun lights them,
    // whether they fade into the mist, and whether they are extended down to the landscape's end. See Sky.
    void SetInSecondSun(bool isIn) { m_Suns = isIn ? 2.0f : 1.0f; }
    void SetInMist(bool isIn) { m_Mist = isIn ? 4.0f : 0.0f; }
    void SetGrounded(bool isGrounded) { m_IsGrounded = isGrounded ? 1.0f : 0.0f; }

    // For a mesh that isn't stretched, both bones are the same.
    void AddMesh(const Mesh& mesh, const Material& material, const MaterialValues& values,
                 const WorldMatrix& bone, const WorldMatrix& secondBone);

    // When triangles are drawn. They are in world coordinates and aren't affected by light.
    struct Layer {
        int order = 0;     // higher numbers are in front; equal ones are sorted by distance
        Vector3 position;  // the position that counts for the distance
    };
    void AddTriangles(const Texture* texture, const Layer& layer, const WorldVertex* vertices,
                      size_t vertexCount, const uint16_t* indices, size_t indexCount);

    static constexpr int FirstTransparentQueue = 2500;

    // The data of each mesh for the vertex shader, in the order of its attributes.
    struct Instance {
        WorldMatrix bones[2];
        Color color;
        // Alpha is the number of suns that light the mesh (0 to 2), plus 4 if it fades into the mist.
        Color emission;
        // _Stress plus twice _ColorBlind, see MaterialValues; negative if the mesh shows only its own look.
        float stress;
        float isGrounded;
        Vector2 textureScale;
    };
    // Boats and planes that cross the level are visible only between two planes, and fade as they come near
    // one of them. They are drawn after the water, in two passes: first only their depth, then their color.
    // Otherwise, their inside would be visible while they fade.
    struct CuttingPlanes {
        struct Plane {
            Vector3 inwards;  // of length 1
            float offset;     // Dot(inwards, point) + offset is the distance from the plane to a point inside
            bool operator==(const Plane&) const = default;
        };
        std::array<Plane, 2> planes;
        float waterline;  // everything below this height is invisible
        float presence;   // opacity of the whole mesh, from 0 to 1
        bool operator==(const CuttingPlanes&) const = default;
    };
    // The distance from a plane over which things fade.
    static constexpr float FadingDistance = 2.0f;
    static constexpr int FadingDepthQueue = 2910, FadingColorQueue = 2911;

    // What is drawn in one call: either some instances of a mesh, or triangles.
    struct DrawCall {
        int queue;
        int order;
        float distance;
        uint64_t batchKey;  // the same for the same mesh and texture, which can be drawn in one call
        const Texture* texture;
        const Mesh* mesh;  // null for triangles
        size_t first;      // index of the first instance, or of the first item in Indices()
        size_t count;
        std::optional<CuttingPlanes> cuttingPlanes = {};
        std::optional<float> waveHeight = {};  // only for water
    };
    // Opaque meshes come first, sorted by their keys, then transparent things from back to front. Neighbors
    // with the same key become one call.
    void SortAndBatch();
    const std::vector<DrawCall>& DrawCalls() const { return m_DrawCalls; }
    const std::vector<Instance>& Instances() const { return m_Instances; }
    const std::vector<WorldVertex>& Vertices() const { return m_Vertices; }
    const std::vector<uint32_t>& Indices() const { return m_Indices; }

  private:
    float DistanceTo(Vector3 position) const;

    const Camera* m_Camera = nullptr;
    // The shader gets their sum as one number: 1 or 2 for the suns, plus 4 in the mist.
    float m_Suns = 1.0f;
    float m_Mist = 0.0f;
    float m_IsGrounded = 0.0f;
    std::vector<DrawCall> m_DrawCalls;
    std::vector<Instance> m_Instances;
    std::vector<WorldVertex> m_Vertices;
    std::vector<uint32_t> m_Indices;
    // In the order in which they were added, before SortAndBatch().
    std::vector<DrawCall> m_NewDrawCalls;
    std::vector<Instance> m_NewInstances;
    std::vector<uint32_t> m_NewIndices;
};

}  // namespace engine
