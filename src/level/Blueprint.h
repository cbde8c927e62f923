#pragma once

#include <memory>

namespace engine {
class Line;
class Texture;
struct Box;
}  // namespace engine

// The outlines around all objects of the level, which are shown while the player builds or edits. Blueprint
// updates them in each manager and has the helpers for drawing them.
class Blueprint {
  public:
    static constexpr float DEFAULT_BLUEPRINT_LINE_TEXTURE_SCALE = 6.0f;

    static void ManualUpdate();
    static void DisableOutlines();

    // Creates a line without points, switched off. It has an object of its own, which the caller destroys.
    static engine::Line* CreateVectorLine(std::shared_ptr<const engine::Texture> texture, float lineWidth,
                                          int layer);
    // Makes `line` the closed outline of `box`, at depth `z`.
    static void SetRectangle(engine::Line& line, const engine::Box& box, float z);
    // Scales `lineWidth` with the camera's zoom, so that the line keeps its thickness relative to the level.
    static float WidthAtZoom(float lineWidth);
    // Makes the line `wanted` wide, but at least `minWidth`, in pixels of a screen that is 720 pixels high.
    // Corners are joined as for `wanted`, so small details don't merge when the line is drawn wider.
    static void SetWidth(engine::Line& line, float wanted, float minWidth);
};
