#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/math/Vector2.h"

namespace engine {

// A line of some width as triangles, in pixels.
struct RibbonPoint {
    Vector2 place;
    float depth = 0.0f;  // only carried along
    float width = 1.0f;
};

struct Ribbon {
    struct Vertex {
        Vector2 place;
        float depth;
        float along;   // pixels from the start of the line
        float across;  // 0 to 1
    };
    std::vector<Vertex> vertices;
    std::vector<uint16_t> indices;
    float length = 0.0f;

    // Corners run to a point no longer than the greatest miter, else they are cut flat. A line that ends
    // where it began is closed.
    void Add(std::span<const RibbonPoint> points, float greatestMiter);

  private:
    void AddCorner(const RibbonPoint& point, Vector2 before, Vector2 after);
};

}  // namespace engine
