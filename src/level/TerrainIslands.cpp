/*
 * Gives fixed answers: no banks, no overlap with any shape, and nothing to simulate.
 */
#include "level/TerrainIslands.h"
void TerrainIslands::AddToSimulation() {}
bool TerrainIslands::OverlapsPolygonShape(const KeloPhysics::PolygonShape&) { return false; }
engine::SceneObject* TerrainIslands::GetLeftTerrain() { return nullptr; }
engine::SceneObject* TerrainIslands::GetRightTerrain() { return nullptr; }
