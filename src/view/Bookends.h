#pragma once

#include <optional>
#include <string_view>
#include <utility>

#include "engine/math/Vector3.h"

class TerrainIsland;

// The two banks between which the camera finds its place. A level that lacks one gets the caller's warning.
struct Bookends {
    TerrainIsland& left;
    TerrainIsland& right;

    static std::optional<Bookends> Find(std::string_view warning);
    static std::optional<std::pair<engine::Vector3, engine::Vector3>> FindSpawnPoints(
        std::string_view warning);
};
