#pragma once

#include <vector>

namespace engine {
class SceneObject;
}
namespace KeloPhysics {
struct PolygonShape;
}

// The banks: every object of the scene with a TerrainCollisionInfo.
class TerrainIslands {
  public:
    static void AddToSimulation();
    static bool OverlapsPolygonShape(const KeloPhysics::PolygonShape& shape);
    static engine::SceneObject* GetLeftTerrain();
    static engine::SceneObject* GetRightTerrain();
};
