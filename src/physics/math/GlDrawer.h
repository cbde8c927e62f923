#pragma once

#include <vector>

#include "engine/Color.h"
#include "engine/Vector3.h"

namespace KeloPhysics::Viewers {

// The queue of debug lines, in the coordinates of the physics world. Any code may add to it at any moment;
// the lines stay until someone clears it.
class GlDrawer {
  public:
    struct Line {
        engine::Vector3 from;
        engine::Vector3 to;
        engine::Color color;
    };

    static void Clear();
    static void SetColor(engine::Color color);  // of the lines queued from now on
    static void DrawLine(engine::Vector3 from, engine::Vector3 to);
    // With a cross in it, whose arms are turned by the angle in degrees.
    static void DrawCircle(engine::Vector3 position, float radius, float angle);

    static const std::vector<Line>& Lines();
    // Added to every line when it is drawn.
    static engine::Vector3 Offset();
    static void SetOffset(engine::Vector3 offset);
};

}  // namespace KeloPhysics::Viewers
