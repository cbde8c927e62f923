#include "level/WorldBounds.h"

void WorldBounds::Init(float width, float minY, float maxY) {
    m_Bounds = engine::Box::FromCorners({-width / 2.0f, minY}, {width / 2.0f, maxY});
}

bool WorldBounds::Contains(engine::Vector2 point) {
    return m_Bounds.Contains({point, m_Bounds.center.z});
}
