#pragma once

#include <span>
#include <vector>

#include "physics/math/shapes/PolygonShape.h"
#include "streaming/PolygonData.h"

namespace Kelo::PortToJS {

// Builds and tests the simplified copy of the level in which a stream's viewers build. Touching doesn't count
// as overlapping.
namespace PolygonDataUtil {

std::vector<PolygonData> GatherPolygonDataFromScene();
PolygonData CreatePolygonDataFromShape(const KeloPhysics::PolygonShape& shape, QueryFilter filter);
float ProbeRadius();  // radius of joints and roads in both tests
bool DoesNodeOverlapAnyShape(std::span<const PolygonData> polygons, Math::Vec2 nodePosition);
bool DoesRoadEdgeOverlapAnyShape(std::span<const PolygonData> polygons, Math::Vec2 node0, Math::Vec2 node1);

}  // namespace PolygonDataUtil

}  // namespace Kelo::PortToJS
