#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Color.h"
#include "physics/math/Transform3.h"

namespace KeloPhysics::Viewers {

// The queue of debug lines and labels, in the coordinates of the physics world. Any code may add some at any
// moment; they stay in the queue until someone clears it. Angles are in degrees.
class GlDrawer {
  public:
    struct Line {
        engine::Vector3 from;
        engine::Vector3 to;
        engine::Color color;
    };
    struct Label {
        engine::Color color;
        engine::Vector3 position;
        std::string label;
    };

    static void Clear();
    static void KeepFirstLines(size_t count);
    static void InitCirclePoints(int numPoints);  // how many corners circles get from now on; 24 by default
    static engine::Color CurrentColor();
    static void SetColor(engine::Color color);  // for lines and labels that are drawn without a color
    static void DrawLine(engine::Vector3 from, engine::Vector3 to, engine::Color color = CurrentColor());
    static void DrawArrow(engine::Vector3 origin, engine::Vector3 direction,
                          engine::Color color = CurrentColor());
    static void DrawCross(engine::Vector3 position, float size, float angle);
    // A cross in the circle shows the angle.
    static void DrawCircle(engine::Vector3 position, float radius, float angle);
    static void DrawWireCube(engine::Vector3 position, engine::Quaternion rotation, engine::Vector3 size);
    static void DrawWireSquareXY(engine::Vector3 position, engine::Vector3 size);
    // Draws the x, y and z axis in red, green and blue.
    static void DrawRefFrame(const Kelo::Math::Transform3& t, float size);
    static void DrawLabel(engine::Vector3 position, std::string_view label,
                          engine::Color color = CurrentColor());

    static const std::vector<Line>& Lines();
    static const std::vector<Label>& Labels();
    // Added to every line when it is drawn.
    static engine::Vector3 Offset();
    static void SetOffset(engine::Vector3 offset);
};

}  // namespace KeloPhysics::Viewers
