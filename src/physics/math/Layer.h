#pragma once

#include <cstdint>

namespace KeloPhysics {

// What a collidable shape is to the game; CollisionFilter says which layers meet. The numbers are saved.
enum class Layer : uint8_t {
    CollideEverything = 0,
    CollideNothing = 1,
    Terrain = 2,
    PlatformSurface = 3,
    PlatformBase_unused = 4,
    Rock = 5,
    Balloon = 6,
    CustomShape = 7,
    Vehicle = 8,
    Bridge = 9,  // a bridge piece that has just joined the world
    AnchorNode = 10,
    SplitNode = 11,
    NonRoadNode = 12,
    RoadNode = 13,
    NonRoadEdge_unused = 14,
    RoadEdge = 15,
    RoadEdgeConnectedToSplitNode = 16,
    Bridge_End = 17,
    DebrisNonRoadNode = 18,
    DebrisRoadNode = 19,
    DebrisNonRoadEdge_unused = 20,
    DebrisRoadEdge = 21,
    CustomShape_vsNode = 22,
    CustomShape_vsRoad = 23,
    CustomShape_vsNodeAndRoad = 24,
    Fixed_CustomShape = 25,
    Fixed_CustomShape_vsNode = 26,
    Fixed_CustomShape_vsRoad = 27,
    Fixed_CustomShape_vsNodeAndRoad = 28,
    CustomShape_vsNodeAndSplitNode = 29,
    CustomShape_vsRoadAndSplitRoad = 30,
    CustomShape_vsNodeAndRoadAndSplitNodeAndRoad = 31,
    Fixed_CustomShape_vsNodeAndSplitNode = 32,
    Fixed_CustomShape_vsRoadAndSplitRoad = 33,
    Fixed_CustomShape_vsNodeAndRoadAndSplitNodeAndRoad = 34,
    SplitRoadNode = 35,
    WaterBlock_Trigger = 36,
    VisibilityArea_Trigger = 37,
    NumValues = 38,  // the count, no layer
};

}  // namespace KeloPhysics
