#pragma once

#include <memory>

namespace engine {
class Line;
class Texture;
struct Box;
}  // namespace engine

// The chalk outlines around all objects of the level, while the player builds or edits.
class Blueprint {
  public:
    static constexpr float DEFAULT_BLUEPRINT_LINE_TEXTURE_SCALE = 6.0f;

    static void ManualUpdate();
    static void DisableOutlines();

    // Makes a line without points, which is disabled. It sits on a scene object of its own, which the caller
    // destroys.
    static engine::Line* CreateVectorLine(std::shared_ptr<const engine::Texture> texture, float lineWidth,
                                          int layer);
    // Makes the line a closed rectangle that starts at the lower left corner and goes up.
    static void SetRectangle(engine::Line& line, const engine::Box& box, float z);
    // Returns the width for the current zoom, so that a line keeps its thickness relative to the level. At an
    // orthographic size of 10 that is lineWidth.
    static float WidthAtZoom(float lineWidth);
    // Draws the line at least `least` pixels wide. Its corners are joined as if it had the `wanted` width.
    static void SetWidth(engine::Line& line, float wanted, float least);
};
