/*
 * Paints one of three things: a symbol laid out as text, a textured picture, or a plain rectangle
 * with shadow and frame. Paint() chooses by whether there is a picture, and PaintPicture() passes
 * on to PaintSymbol() if that picture names a symbol. The symbol's layout is kept between paints
 * and made again when the picture, size or color differs.
 */
#include "engine/ui/Image.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/math/Numbers.h"
#include "engine/render/Texture.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/Picture.h"

namespace engine {

FIELDS_OF_DERIVED(Image, Graphic, m_Picture, m_Border, m_PreservesAspect, m_Radius, m_Corners, m_FrameWidth,
                  m_FrameColor, m_Shadow, m_Fill, m_FillFrom)

namespace {

// Widths grow from x and heights from y, so Right and Top must move the origin too: a quarter of a
// rectangle with x 10 and width 200, taken from the right, has x 160 and width 50.
Rect FilledPart(const Rect& rect, float fill, Image::From from) {
    const float width = rect.width * fill, height = rect.height * fill;
    switch (from) {
        case Image::From::Left:
            return {rect.x, rect.y, width, rect.height};
        case Image::From::Right:
            return {rect.Max().x - width, rect.y, width, rect.height};
        case Image::From::Bottom:
            return {rect.x, rect.y, rect.width, height};
        default:
            return {rect.x, rect.Max().y - height, rect.width, height};
    }
}

// Returns the largest rectangle in the middle of `rect` whose ratio of width to height is `aspect`.
Rect FitAspect(const Rect& rect, float aspect) {
    // In 200 x 100 with an aspect of 1.5, the height limits the width to 150. In 100 x 100 with an
    // aspect of 2, the width stays 100 and the height becomes 50.
    const float width = std::min(rect.width, rect.height * aspect), height = width / aspect;
    return {rect.Center().x - width / 2.0f, rect.Center().y - height / 2.0f, width, height};
}

}  // namespace

// The layout of a symbol, with everything that it depends on.
struct Image::Symbol {
    std::shared_ptr<const Picture> picture;
    float size;
    Color color;
    TextLayout layout;
};

void Image::PaintSymbol(const Brush& brush, const Rect& rect) const {
    const float size = std::min(rect.width, rect.height) * brush.PixelsPerUnit();
    if (!m_Symbol || m_Symbol->picture != m_Picture || m_Symbol->size != size || m_Symbol->color != m_Color) {
        const TextStyle style{.size = size, .color = m_Color};
        m_Symbol = std::make_shared<Symbol>(m_Picture, size, m_Color,
                                            LayOutText("<sprite name=\"" + m_Picture->symbol + "\">", style));
    }
    // The layout is measured in pixels but placed in units: 40 pixels at 2 per unit give a half of
    // 10.
    const Vector2 half = m_Symbol->layout.size * (0.5f / brush.PixelsPerUnit());
    brush.Text(m_Symbol->layout, rect.Center() + Vector2(-half.x, half.y), brush.PixelsPerUnit());
}

void Image::PaintPicture(const Brush& brush, const Rect& rect) const {
    if (!m_Picture->symbol.empty()) return PaintSymbol(brush, rect);
    if (!m_Picture->GetTexture()) return;
    const Texture& texture = *m_Picture->texture;
    if (m_Border > 0.0f) return brush.NineSlice(texture, rect, m_Border, m_Color);
    const float aspect = static_cast<float>(texture.Width()) / static_cast<float>(texture.Height());
    const Rect whole = m_PreservesAspect ? FitAspect(rect, aspect) : rect;
    const float fill = Clamp01(m_Fill);
    // The texture coordinates are cut like the rectangle, so a partial fill crops the picture
    // instead of squeezing it.
    brush.Picture(&texture, FilledPart(whole, fill, m_FillFrom), FilledPart({0, 0, 1, 1}, fill, m_FillFrom),
                  m_Color);
}

void Image::Paint(const Brush& brush, const Rect& rect) const {
    if (m_Picture) return PaintPicture(brush, rect);
    if (m_Shadow > 0.0f) {
        const Rect below{rect.x, rect.y - m_Shadow / 3.0f, rect.width, rect.height};
        brush.Shadow(below, Color(0.0f, 0.0f, 0.0f, 0.35f), m_Shadow, m_Radius);
    }
    const Rect filled = FilledPart(rect, Clamp01(m_Fill), m_FillFrom);
    brush.Fill(filled, m_Color, m_Radius, m_Corners);
    if (m_FrameWidth > 0.0f) brush.Frame(rect, m_FrameColor, m_FrameWidth, m_Radius, m_Corners);
}

}  // namespace engine
