#pragma once

namespace engine {

class Painter;
struct Rect;
struct Vector2;

// Draws the painter's triangles into the bound target. The painted picture is `size` pixels large, and is
// scaled to fit `rect`, in pixels of the target.
void DrawPainted(const Painter& painter, Vector2 size, const Rect& rect);

}  // namespace engine
