#pragma once

#include <array>
#include <cstddef>
#include <cstdint>

#include "engine/core/Assert.h"
#include "physics/math/Layer.h"

namespace KeloPhysics {

// Knows which layers touch each other. This is symmetric: if A touches B, B touches A. A set of layers is a
// number with one bit for each layer.
class CollisionFilter {
  public:
    CollisionFilter();

    static uint64_t Bit(Layer layer) {
        ASSERT(size_t(layer) < Count);
        return uint64_t(1) << size_t(layer);
    }
    uint64_t CollisionMask(Layer layer) const { return m_CollisionMasks[size_t(layer)]; }
    bool IsColliding(Layer a, Layer b) const { return CollisionMask(a) & Bit(b); }
    void EnableCollision(Layer a, Layer b, bool value);

  private:
    static constexpr size_t Count = size_t(Layer::NumValues);
    static_assert(Count <= 64);
    std::array<uint64_t, Count> m_CollisionMasks = {};
};

}  // namespace KeloPhysics
