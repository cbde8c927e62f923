/*
 * Looks up the two outermost terrains and, building on that, their spawn points. Both lookups are
 * all or nothing: the result holds left and right, or is empty after a logged warning.
 */
#include "view/Bookends.h"

#include "engine/core/Log.h"
#include "engine/scene/SceneObject.h"
#include "level/terrain/TerrainIsland.h"
#include "level/terrain/TerrainIslands.h"

std::optional<Bookends> Bookends::Find(std::string_view warning) {
    TerrainIsland *left = TerrainIslands::GetLeftTerrain(), *right = TerrainIslands::GetRightTerrain();
    if (left && right) return Bookends{*left, *right};
    engine::LogWarning(warning);
    return std::nullopt;
}

std::optional<std::pair<engine::Vector3, engine::Vector3>> Bookends::FindSpawnPoints(
    std::string_view warning) {
    const auto ends = Find(warning);
    if (!ends) return std::nullopt;
    const auto &left = ends->left.m_SpawnPoint, &right = ends->right.m_SpawnPoint;
    if (left && right) return std::pair(left->GetTransform().Position(), right->GetTransform().Position());
    // The caller's warning covers only missing terrains. If both spawn points are missing, just
    // the left one is reported.
    engine::LogWarning(left ? "Right terrain requires a TerrainIslandSpawnPoint"
                            : "Left terrain requires a TerrainIslandSpawnPoint");
    return std::nullopt;
}
