#pragma once

#include "engine/scene/Ref.h"

class TerrainIsland;
namespace engine {
class SceneObject;
}

// Adds the ground to the physics world when a run starts.
class TerrainIslandSimulate {
  public:
    static void AddToSimulation(const TerrainIsland& terrain);
    static void Clear();  // destroys the scene objects of the last run

  private:
    static inline engine::Ref<engine::SceneObject> m_TerrainNodesContainer;
};
