#pragma once

#include <cstdint>

// Bookends are the two sides of the gap that the bridge spans; the right one is flipped.
enum class TerrainIslandType : int32_t {
    Bookend = 0,
    Middle = 1,
};
