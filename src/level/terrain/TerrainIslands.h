#pragma once

#include <vector>

#include "engine/scene/Ref.h"

namespace engine {
class SceneObject;
}
namespace KeloPhysics {
struct PolygonShape;
}

// The banks: every object of the scene with a TerrainCollisionInfo, from left to right. The last one is a
// mirrored first one.
class TerrainIslands {
  public:
    static inline std::vector<engine::Ref<engine::SceneObject>> m_Bodies;  // what the last run drove on

    static void AddToSimulation();
    static bool OverlapsPolygonShape(const KeloPhysics::PolygonShape& shape);
    static engine::SceneObject* GetLeftTerrain();
    static engine::SceneObject* GetRightTerrain();
};
