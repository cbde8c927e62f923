#pragma once

#include <span>
#include <vector>

#include "physics/math/shapes/PolygonShape.h"

namespace Kelo::PortToJS {

enum QueryFilter : int32_t {
    NoChecks = 0,
    TestAgainstNodes = 1,
    TestAgainstRoadEdges = 2,
    TestAgainstNodesAndEdges = 3
};

// A convex piece of the level, in the world, and what may not be built into it.
struct PolygonData {
    std::vector<Math::Vec2> verts;
    std::vector<float> invLengths;
    float radius = 0.0f;
    QueryFilter filter = NoChecks;
};

// The reduced copy of the level that a stream's viewers build by. Touching is no overlap.
namespace PolygonDataUtil {

std::vector<PolygonData> GatherPolygonDataFromScene();
PolygonData CreatePolygonDataFromShape(const KeloPhysics::PolygonShape& shape, QueryFilter filter);
float ProbeRadius();  // of joints and roads in both tests
bool DoesNodeOverlapAnyShape(std::span<const PolygonData> polygons, Math::Vec2 nodePosition);
bool DoesRoadEdgeOverlapAnyShape(std::span<const PolygonData> polygons, Math::Vec2 node0, Math::Vec2 node1);

}  // namespace PolygonDataUtil

}  // namespace Kelo::PortToJS
