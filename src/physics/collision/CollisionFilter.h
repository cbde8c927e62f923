#pragma once

#include <array>
#include <cstddef>
#include <cstdint>

#include "physics/math/Layer.h"

namespace KeloPhysics {

// Which layers meet: a fixed, symmetric table, filled once and read for every candidate pair. A set of layers
// is a number with a bit for each.
class CollisionFilter {
  public:
    CollisionFilter();

    static uint64_t Bit(Layer layer) { return uint64_t(1) << size_t(layer); }
    uint64_t LayersMeeting(Layer layer) const { return m_Meeting[size_t(layer)]; }
    bool IsColliding(Layer a, Layer b) const { return LayersMeeting(a) & Bit(b); }
    void EnableCollision(Layer a, Layer b, bool value);

  private:
    static constexpr size_t Count = size_t(Layer::NumValues);
    static_assert(Count <= 64);
    std::array<uint64_t, Count> m_Meeting = {};
};

}  // namespace KeloPhysics
