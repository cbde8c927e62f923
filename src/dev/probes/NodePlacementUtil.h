#pragma once

#include <limits>
#include <vector>

#include "engine/scene/Component.h"
#include "physics/math/shapes/PolygonShape.h"

namespace KeloPhysics::GameplayUtils {

// Draws the shapes that keep joints and roads from being placed, and tests a shape at the pointer against
// them. That shape is red while it overlaps one of them, and otherwise white.
class NodePlacementUtil : public engine::Component {
    FIELDS(NodePlacementUtil)
    bool visualize = false;      // draws the shapes, but only while time stands still
    int updateFrequency = 5;     // how often per second the shapes are collected again; 0: only once
    bool test = false;           // tests a shape at the pointer
    bool testJS = false;         // the same test with the simplified level that a stream's viewers get
    float segmentLength = 0.0f;  // of a road that follows the pointer; 0 tests a joint
    bool testBox = false;        // tests the road's bounding box instead, and also against the terrain
    bool freezeMouseShape = false;

    PolygonShape mouseShape;
    float timeSinceLastUpdate = std::numeric_limits<float>::max();
    Vec2 lastNodePosition;
    std::vector<PolygonShape> shapes;  // both lists are in world coordinates
    std::vector<PolygonShape> nonTerrainShapes;

    void Enabled() override { Init(); }
    void Disabled() override { Clear(); }
    void Update() override;

    void Init();
    void Clear();
    // Touching doesn't count as overlapping.
    bool OverlapShape(const PolygonShape& overlapShape, bool testAgainstTerrain) const;
    void Visualize();
    void Test();
    void TestJS();

  private:
    void CacheTerrainVolumes();
    void CachePlaceableVolumes();
    void CacheCustomShapeVolumes();
    void CacheVehicleAndOtherVolumes();
    void AddToBothLists(const std::vector<PolygonShape>& polygons);
    PolygonShape FollowPointer(Vec2 pointer, float radius);
};

}  // namespace KeloPhysics::GameplayUtils
