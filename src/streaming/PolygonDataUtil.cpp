/*
 * Copies the shapes of terrain, rocks, flying objects, vehicles and custom shapes into
 * PolygonData, and tells whether a joint or a road would overlap such polygons. The filter stored
 * with a polygon decides which of the two tests considers it. A test builds a probe, a disc for a
 * joint or a capsule for a road, and compares it with the matching polygons until one overlaps.
 */
#include "streaming/PolygonDataUtil.h"

#include <algorithm>

#include "foundation/GameSettings.h"
#include "level/objects/FlyingObject.h"
#include "level/objects/FlyingObjects.h"
#include "level/objects/Rock.h"
#include "level/objects/Rocks.h"
#include "level/shapes/CustomShape.h"
#include "level/shapes/CustomShapes.h"
#include "level/terrain/TerrainIsland.h"
#include "level/terrain/TerrainIslands.h"
#include "physics/math/shapes/PolygonIntersection.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"

namespace Kelo::PortToJS {

using KeloPhysics::PolygonShape;

namespace {

// `kind` is one bit of the filter. A polygon with TestAgainstNodesAndEdges (3) matches both 1 and
// 2, one with NoChecks (0) matches neither.
bool ProbeOverlaps(std::span<const PolygonData> polygons, const PolygonData& probe, QueryFilter kind) {
    return std::ranges::any_of(polygons, [&](const PolygonData& polygon) {
        if (!(polygon.filter & kind)) return false;
        const auto pair = PolygonData::CreateCollisionProcess(polygon, probe);
        // The distance is negative when the shapes penetrate each other. Exactly 0 means that they
        // touch, which is allowed.
        return Collide::PolygonIntersection::CalcClosestPoint(pair).distance < 0.0f;
    });
}

}  // namespace

std::vector<PolygonData> PolygonDataUtil::GatherPolygonDataFromScene() {
    std::vector<PolygonData> polygons;
    // Takes the filter as an int, because combining two QueryFilter values with | gives an int.
    const auto add = [&polygons](const auto* owner, int filter) {
        for (const PolygonShape& shape : owner->m_PolygonShapes)
            polygons.push_back(CreatePolygonDataFromShape(shape, static_cast<QueryFilter>(filter)));
    };
    for (const TerrainIsland* terrain : TerrainIslands::m_Terrains) add(terrain, TestAgainstNodes);
    for (const Rock* rock : Rocks::m_Rocks) add(rock, TestAgainstNodes);
    for (const FlyingObject* object : FlyingObjects::m_FlyingObjects) add(object, TestAgainstNodes);
    // Vehicles block roads only; the test for joints passes over them.
    for (const ::Vehicle* vehicle : Vehicles::m_Vehicles) add(vehicle, TestAgainstRoadEdges);
    // Both flags give 2 | 1 = 3. A shape with neither flag gets 0: it is still in the list, but no
    // test considers it.
    for (const CustomShape* shape : CustomShapes::m_Shapes)
        add(shape, (shape->m_CollidesWithRoad ? TestAgainstRoadEdges : NoChecks) |
                       (shape->m_CollidesWithNodes ? TestAgainstNodes : NoChecks));
    return polygons;
}

PolygonData PolygonDataUtil::CreatePolygonDataFromShape(const PolygonShape& shape, QueryFilter filter) {
    return {shape.verts, shape.invLengths, shape.radius, filter};
}

// Because of the smaller radius, a shape has to reach more than 0.001 into the real radius before
// it counts as overlapping.
float PolygonDataUtil::ProbeRadius() {
    return GameSettings::NodeRadius() - 0.001f;  // so that touching isn't overlapping
}

bool PolygonDataUtil::DoesNodeOverlapAnyShape(std::span<const PolygonData> polygons,
                                              Math::Vec2 nodePosition) {
    return ProbeOverlaps(polygons, PolygonData::FromCircle(nodePosition, ProbeRadius()), TestAgainstNodes);
}

// The capsule has round ends, so a shape just beyond node0 or node1 can also overlap the road.
bool PolygonDataUtil::DoesRoadEdgeOverlapAnyShape(std::span<const PolygonData> polygons, Math::Vec2 node0,
                                                  Math::Vec2 node1) {
    return ProbeOverlaps(polygons, PolygonData::FromSegment(node0, node1, ProbeRadius()),
                         TestAgainstRoadEdges);
}

}  // namespace Kelo::PortToJS
