#pragma once

#include "engine/scene/Ref.h"

class TerrainIsland;
namespace engine {
class SceneObject;
}

// The ground that a run drives on.
class TerrainIslandSimulate {
  public:
    static void AddToSimulation(const TerrainIsland& terrain);
    static void Clear();  // what the last run has left

  private:
    static inline engine::Ref<engine::SceneObject> m_TerrainNodesContainer;
};
