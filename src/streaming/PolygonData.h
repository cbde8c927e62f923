#pragma once

#include <span>
#include <vector>

#include "engine/core/Files.h"
#include "physics/math/shapes/PolygonCollisionProcess.h"

namespace Kelo::PortToJS {

// Which parts of a bridge a polygon must not overlap.
enum QueryFilter : int32_t {
    NoChecks = 0,
    TestAgainstNodes = 1,
    TestAgainstRoadEdges = 2,
    TestAgainstNodesAndEdges = 3
};

// A convex piece of the level in world coordinates. KeloTwitch sends all of them to the viewers of a stream,
// whose web page uses them to check where a bridge may be built. One vertex makes a disc, two make a capsule.
struct PolygonData {
    std::vector<Math::Vec2> verts;
    std::vector<float> invLengths;  // one for each vertex
    float radius = 0.0f;
    QueryFilter filter = NoChecks;

    static std::vector<PolygonData> m_ScenePolygonData;  // result of the last DeserializeAllPolygons

    static PolygonData FromCircle(Math::Vec2 position, float radius);
    static PolygonData FromSegment(Math::Vec2 endpoint0, Math::Vec2 endpoint1, float radius);
    // The result points into `a` and `b`, so it must not outlive them.
    static Collide::PolygonCollisionProcess CreateCollisionProcess(const PolygonData& a,
                                                                   const PolygonData& b);

    engine::Bytes Serialize() const;
    static engine::Bytes SerializeAllPolygons();  // for the level on screen
    // Both advance `offset` past what they have read. They throw if the bytes end too early or don't describe
    // a polygon, and change nothing then.
    void Deserialize(std::span<const uint8_t> bytes, size_t& offset);
    static void DeserializeAllPolygons(std::span<const uint8_t> bytes, size_t& offset);
};

}  // namespace Kelo::PortToJS
