#include "level/terrain/TerrainIslands.h"

#include <algorithm>

#include "engine/scene/Scene.h"
#include "physics/glue/TerrainCollisionInfo.h"
#include "physics/math/UtilsGeometry.h"
#include "physics/math/shapes/PolygonShape.h"

using engine::SceneObject;
using KeloPhysics::Scene::TerrainCollisionInfo;

namespace {

std::vector<TerrainCollisionInfo*> FromLeftToRight() {
    auto islands = engine::Scene::FindAll<TerrainCollisionInfo>();
    std::stable_sort(islands.begin(), islands.end(), [](const auto* a, const auto* b) {
        return a->GetTransform().Position().x < b->GetTransform().Position().x;
    });
    return islands;
}

bool IsRightBank(const std::vector<TerrainCollisionInfo*>& islands, const TerrainCollisionInfo* island) {
    return islands.size() > 1 && island == islands.back();
}

}  // namespace

void TerrainIslands::AddToSimulation() {
    for (const auto& body : m_Bodies)
        if (body) body->DestroyNow();
    m_Bodies.clear();
    const auto islands = FromLeftToRight();
    for (TerrainCollisionInfo* island : islands)
        m_Bodies.emplace_back(island->OnAddedToWorld(IsRightBank(islands, island)));
}

bool TerrainIslands::OverlapsPolygonShape(const KeloPhysics::PolygonShape& shape) {
    const auto islands = FromLeftToRight();
    return std::any_of(islands.begin(), islands.end(), [&](TerrainCollisionInfo* island) {
        const bool isFlipped = IsRightBank(islands, island);
        return Utils::PolygonShapeOverlapsShapes(shape, island->CreatePolygonShapes_ForBuildMode(isFlipped));
    });
}

SceneObject* TerrainIslands::GetLeftTerrain() {
    const auto islands = FromLeftToRight();
    return islands.empty() ? nullptr : &islands.front()->Object();
}

SceneObject* TerrainIslands::GetRightTerrain() {
    const auto islands = FromLeftToRight();
    return islands.size() < 2 ? nullptr : &islands.back()->Object();
}
