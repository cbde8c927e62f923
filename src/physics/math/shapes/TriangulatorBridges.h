#pragma once

#include <span>
#include <vector>

#include "engine/math/Vector2.h"

// Cuts an outline into triangles, by cutting off one corner after the other. A corner can go if no other
// vertex lies in its triangle; it is then called an ear.
class TriangulatorBridges {
  public:
    // Metres. After an outline was moved and turned, corners that were drawn on one line are this near to it.
    static constexpr float ROUNDING_MARGIN = 1e-4f;

    explicit TriangulatorBridges(std::span<const engine::Vector2> points)
        : m_Points(points.begin(), points.end()) {}

    // Three indices into the points for each triangle. An outline that crosses itself gives only a part.
    std::vector<int> Triangulate() const;

  private:
    // A point that is within the margin of a line counts as lying on it. Returns false if no ear is found
    // before the outline is used up.
    bool CutEars(float margin, std::vector<int>& triangles) const;
    std::vector<int> CounterClockwiseIndices() const;
    // Whether the corner at the middle one of three entries can be cut off.
    bool IsEar(const std::vector<int>& rest, size_t before, size_t corner, size_t after, float margin) const;

    std::vector<engine::Vector2> m_Points;
};
