#pragma once

#include "engine/Box.h"
#include "engine/Vector2.h"

class WorldBounds {
  public:
    static inline engine::Box m_Bounds;

    static void Init(float width, float minY, float maxY);
    static bool Contains(engine::Vector2 point);
};
