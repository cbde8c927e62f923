#include "level/WorldBounds.h"

#include "engine/scene/SceneObject.h"
#include "level/terrain/TerrainIslands.h"

void WorldBounds::Init(float width, float minY, float maxY) {
    const engine::SceneObject* left = TerrainIslands::GetLeftTerrain();
    const engine::SceneObject* right = TerrainIslands::GetRightTerrain();
    const float middle =
        left && right ? (left->transform.Position().x + right->transform.Position().x) / 2.0f : 0.0f;
    m_Bounds = engine::Box::FromCorners({middle - width / 2.0f, minY}, {middle + width / 2.0f, maxY});
}

bool WorldBounds::Contains(engine::Vector2 point) {
    return m_Bounds.Contains({point, m_Bounds.center.z});
}
