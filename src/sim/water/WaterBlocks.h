#pragma once

#include <vector>

#include "engine/math/Box.h"

// The water of the level.
class WaterBlocks {
  public:
    static inline std::vector<engine::Box> m_Blocks;

    static void AddToSimulation();
    static void StartSimulation() {}
};
