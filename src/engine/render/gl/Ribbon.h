#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/math/Vector2.h"

namespace engine {

// A point of a line, in pixels.
struct RibbonPoint {
    Vector2 position;
    float depth = 0.0f;  // only copied to the vertices
    float width = 1.0f;
};

// The triangles of a line that has some width. Line.cpp converts them to the screen or the world.
struct Ribbon {
    struct Vertex {
        Vector2 position;
        float depth;
        float along;   // distance from the start of the line, in pixels
        float across;  // from 0 to 1
    };
    std::vector<Vertex> vertices;
    std::vector<uint16_t> indices;
    float length = 0.0f;

    // Adds a line. A corner is pointed if its point isn't longer than `maxMiter`, otherwise it is cut
    // flat. If the first and the last point are the same, the line is closed.
    void Add(std::span<const RibbonPoint> points, float maxMiter);

  private:
    void AddSide(const RibbonPoint& from, Vector2 start, const RibbonPoint& to, Vector2 end);
    void AddCorner(const RibbonPoint& point, Vector2 before, Vector2 after);
};

}  // namespace engine
