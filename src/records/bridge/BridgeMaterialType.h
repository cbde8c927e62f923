#pragma once

#include <cstdint>

// Saved bridges contain these numbers, so they must not change.
enum class BridgeMaterialType : int32_t {
    INVALID = 0,
    ROAD = 1,
    REINFORCED_ROAD = 2,
    WOOD = 3,
    STEEL = 4,
    HYDRAULICS = 5,
    ROPE = 6,
    CABLE = 7,
    BUNGINE_ROPE = 8,  // a bungee cord; only bridges behind the main menu have it
    SPRING = 9,
};
