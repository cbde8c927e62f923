#pragma once

#include "engine/math/Color.h"
#include "engine/math/Rect.h"

namespace engine {

class Painter;
struct TextLayout;
class Texture;

// What a widget paints itself with: shapes in the units of its own element, wherever that stands on the
// screen.
class Brush {
  public:
    enum Corners : int { NoCorners = 0, TopCorners = 1, BottomCorners = 2, AllCorners = 3 };

    Painter& painter;
    Vector2 origin;             // of the element's own space, in pixels
    Vector2 right{1.0f, 0.0f};  // one unit along its axes, in pixels
    Vector2 up{0.0f, 1.0f};
    float alpha = 1.0f;
    float light = 0.0f;  // -1 black, 1 white

    Vector2 ToPixels(Vector2 local) const { return origin + right * local.x + up * local.y; }
    float PixelsPerUnit() const { return up.Length(); }
    Color Mix(Color color) const;

    void Fill(const Rect& rect, Color color, float radius = 0.0f, Corners corners = AllCorners) const;
    void Frame(const Rect& rect, Color color, float width, float radius, Corners corners = AllCorners) const;
    void Shadow(const Rect& rect, Color color, float size, float radius) const;
    // `source` is the part of the texture, in shares of it.
    void Picture(const Texture* texture, const Rect& rect, const Rect& source, Color color) const;
    // In nine pieces: the corners keep their size, `border` in the texture's pixels.
    void Slices(const Texture& texture, const Rect& rect, float border, Color color) const;
    // A text that was laid out for `pixelsPerUnit` pixels to a unit.
    void Text(const TextLayout& layout, Vector2 upperLeft, float pixelsPerUnit) const;
};

}  // namespace engine
