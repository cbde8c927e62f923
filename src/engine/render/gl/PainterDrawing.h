#pragma once

namespace engine {

class Painter;

// Draws the painter's triangles into the picture that is bound as the target.
void DrawPainted(const Painter& painter, int width, int height);

}  // namespace engine
