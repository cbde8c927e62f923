#pragma once

#include "engine/math/Box.h"
#include "engine/math/Vector2.h"

// Where bridges may stand: between the banks, as wide and as high as any level gets.
class WorldBounds {
  public:
    static inline engine::Box m_Bounds;

    static void Init(float width, float minY, float maxY);
    static bool Contains(engine::Vector2 point);
};
