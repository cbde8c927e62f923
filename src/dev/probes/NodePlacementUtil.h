#pragma once

#include <limits>
#include <vector>

#include "engine/scene/Component.h"
#include "physics/math/shapes/PolygonShape.h"

namespace KeloPhysics::GameplayUtils {

// Shows what keeps joints and roads from being placed, and tries a shape at the pointer against it: red where
// it is in the way of something, else white.
class NodePlacementUtil : public engine::Component {
    FIELDS(NodePlacementUtil)
    bool visualize = false;   // while time stands still
    int updateFrequency = 5;  // gatherings in a second; 0: only the first
    bool test = false;
    bool testJS = false;         // by the copy of the level that a stream's viewers get
    float segmentLength = 0.0f;  // of a road that trails the pointer; 0: a joint
    bool testBox = false;        // the road's bounding box, and against the terrain too
    bool freezeMouseShape = false;

    PolygonShape mouseShape;
    float timeSinceLastUpdate = std::numeric_limits<float>::max();
    Vec2 lastNodePosition;
    std::vector<PolygonShape> shapes;  // both in the world
    std::vector<PolygonShape> nonTerrainShapes;

    void Enabled() override { Init(); }
    void Disabled() override { Clear(); }
    void Update() override;

    void Init();
    void Clear();
    bool OverlapShape(const PolygonShape& overlapShape, bool testAgainstTerrain) const;  // touching is none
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
