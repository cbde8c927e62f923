#pragma once

#include <span>
#include <vector>

#include "engine/math/Vector2.h"

// Cuts an outline into triangles for display, ear by ear.
class TriangulatorBridges {
  public:
    explicit TriangulatorBridges(std::span<const engine::Vector2> points)
        : m_Points(points.begin(), points.end()) {}

    // Three indices into the points for each triangle. An outline that crosses itself gives only a part.
    std::vector<int> Triangulate() const;

  private:
    std::vector<int> CounterClockwiseIndices() const;
    // Whether the corner at the middle one of three entries can be cut off.
    bool IsEar(const std::vector<int>& rest, size_t before, size_t corner, size_t after) const;

    std::vector<engine::Vector2> m_Points;
};
