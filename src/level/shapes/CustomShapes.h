#pragma once

#include <string_view>
#include <vector>

#include "engine/scene/Ref.h"

class CustomShape;
namespace engine {
class SceneObject;
}
namespace KeloPhysics {
struct PolygonShape;
}

class CustomShapes {
  public:
    static inline std::vector<CustomShape*> m_Shapes;
    static inline std::vector<engine::Ref<engine::SceneObject>> m_Bodies;  // of the last run

    static bool AnchorUsedByShape(std::string_view guid);
    static bool OverlapsPolygonShapeBlockingNodes(const KeloPhysics::PolygonShape& shape);
    static bool OverlapsPolygonShapeBlockingRoad(const KeloPhysics::PolygonShape& shape);
    static void AddToSimulation();
};
