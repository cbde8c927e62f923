#pragma once

#include "engine/scene/Ref.h"

class TerrainIsland;
namespace engine {
class SceneObject;
}

// Adds the surface of the terrain to the physics world for a run.
class TerrainIslandSimulate {
  public:
    static void AddToSimulation(const TerrainIsland& terrain);
    static void Clear();  // removes the surfaces of the last run

  private:
    static inline engine::Ref<engine::SceneObject> m_TerrainNodesContainer;
};
