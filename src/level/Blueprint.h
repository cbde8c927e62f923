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

    // Without points and switched off, on an object of its own that the caller destroys.
    static engine::Line* CreateVectorLine(std::shared_ptr<const engine::Texture> texture, float lineWidth,
                                          int layer);
    // Closed, from the lower left corner up.
    static void SetRectangle(engine::Line& line, const engine::Box& box, float z);
    // The pixels of a line that looks equally thick at every zoom.
    static float WidthAtZoom(float lineWidth);
    // Its corners are joined as if it had the wanted width, also where it is drawn wider.
    static void SetWidth(engine::Line& line, float wanted, float least);
};
