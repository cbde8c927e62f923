#pragma once

#include <optional>
#include <string_view>
#include <utility>

#include "engine/math/Vector3.h"

class TerrainIsland;

// The terrains at the left and right end of the level, between which the camera is placed. When one of them
// is missing, the functions log the caller's warning and return nothing.
struct Bookends {
    TerrainIsland& left;
    TerrainIsland& right;

    static std::optional<Bookends> Find(std::string_view warning);
    static std::optional<std::pair<engine::Vector3, engine::Vector3>> FindSpawnPoints(
        std::string_view warning);
};
