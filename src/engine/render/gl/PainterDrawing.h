#pragma once

namespace engine {

class Painter;

// Hands what was painted to the graphics device, into the picture that is bound.
void DrawPainted(const Painter& painter, int width, int height);

}  // namespace engine
