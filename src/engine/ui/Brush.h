#pragma once

#include "engine/math/Color.h"
#include "engine/math/Rect.h"

namespace engine {

class Painter;
struct TextLayout;
class Texture;

// Paints shapes for a widget. All positions and sizes are in the local units of the widget's element; the
// brush converts them to pixels.
class Brush {
  public:
    enum Corners : int { NoCorners = 0, TopCorners = 1, BottomCorners = 2, AllCorners = 3 };

    Painter& painter;
    Vector2 origin;             // the element's local origin, in pixels
    Vector2 right{1.0f, 0.0f};  // one local unit along each axis, in pixels
    Vector2 up{0.0f, 1.0f};
    float alpha = 1.0f;
    float light = 0.0f;  // from -1 (black) to 1 (white); 0 changes nothing

    Vector2 ToPixels(Vector2 local) const { return origin + right * local.x + up * local.y; }
    float PixelsPerUnit() const { return up.Length(); }
    Color Tinted(Color color) const;

    void Fill(const Rect& rect, Color color, float radius = 0.0f, Corners corners = AllCorners) const;
    void Frame(const Rect& rect, Color color, float width, float radius, Corners corners = AllCorners) const;
    void Shadow(const Rect& rect, Color color, float size, float radius) const;
    // `source` is the part of the texture to use, from 0 to 1.
    void Picture(const Texture* texture, const Rect& rect, const Rect& source, Color color) const;
    // Stretches the texture in nine parts. The corners keep their size, which is `border` pixels of the
    // texture.
    void NineSlice(const Texture& texture, const Rect& rect, float border, Color color) const;
    // `layout` was made for `pixelsPerUnit` pixels in each unit.
    void Text(const TextLayout& layout, Vector2 upperLeft, float pixelsPerUnit) const;
};

}  // namespace engine
