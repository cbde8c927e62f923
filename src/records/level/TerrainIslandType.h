#pragma once

#include <cstdint>

// Bookends are the banks at both ends of the level; the right one is flipped. Middle is an island between
// them.
enum class TerrainIslandType : int32_t {
    Bookend = 0,
    Middle = 1,
};
