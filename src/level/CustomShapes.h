/*
 * Holds one static list of raw pointers to custom shapes. AnchorUsedByShape dereferences them, so
 * a shape must stay alive while it is listed.
 */
#pragma once

#include <string_view>
#include <vector>

class CustomShape;
namespace KeloPhysics {
struct PolygonShape;
}

class CustomShapes {
  public:
    static inline std::vector<CustomShape*> m_Shapes;

    static bool AnchorUsedByShape(std::string_view guid);
    static bool OverlapsPolygonShapeBlockingNodes(const KeloPhysics::PolygonShape& shape);
    static bool OverlapsPolygonShapeBlockingRoad(const KeloPhysics::PolygonShape& shape);
    static void AddToSimulation();
};
