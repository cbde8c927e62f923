#pragma once

#include <array>
#include <cstddef>

#include "physics/math/Layer.h"

namespace KeloPhysics {

// Which layers meet: a fixed, symmetric table, filled once and read for every candidate pair.
class CollisionFilter {
  public:
    CollisionFilter();

    bool IsColliding(Layer a, Layer b) const { return isColliding[size_t(a)][size_t(b)]; }
    void EnableCollision(Layer a, Layer b, bool value);

  private:
    static constexpr size_t Count = size_t(Layer::NumValues);
    std::array<std::array<bool, Count>, Count> isColliding = {};
};

}  // namespace KeloPhysics
