/*
 * Gathers the physics bodies of the terrain under one container object, which is made when the
 * first body needs it, so that Clear can remove the surfaces of a run at once. A piece without a
 * surface is skipped with a warning.
 */
#include "level/terrain/TerrainIslandSimulate.h"

#include "engine/core/Log.h"
#include "engine/scene/SceneObject.h"
#include "level/terrain/TerrainIsland.h"
#include "physics/glue/TerrainCollisionInfo.h"

void TerrainIslandSimulate::AddToSimulation(const TerrainIsland& terrain) {
    auto* surface = terrain.Object().GetBelow<KeloPhysics::Scene::TerrainCollisionInfo>(engine::InactiveToo);
    engine::SceneObject* body = surface ? surface->OnAddedToWorld(terrain.m_Flipped) : nullptr;
    if (!body) return engine::LogWarning("Terrain island does not have a surface-defining spline");
    if (!m_TerrainNodesContainer) m_TerrainNodesContainer = &engine::SceneObject::Make("SimTerrain");
    body->SetParent(m_TerrainNodesContainer);
}

void TerrainIslandSimulate::Clear() {
    if (m_TerrainNodesContainer) m_TerrainNodesContainer->DestroyNow();
}
