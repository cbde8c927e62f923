#include "engine/ui/Brush.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <vector>

#include "engine/render/Painter.h"
#include "engine/render/Texture.h"
#include "engine/text/TextLayout.h"

namespace engine {
namespace {

constexpr int CornerSteps = 6;

// Directions from the center of a rounded corner to its edge, for the upper right corner.
const std::array<Vector2, CornerSteps + 1>& CornerDirections() {
    static const auto directions = [] {
        constexpr float QuarterTurn = 1.5707964f;
        std::array<Vector2, CornerSteps + 1> made;
        for (int i = 0; i <= CornerSteps; i++) {
            const float angle = QuarterTurn * static_cast<float>(i) / static_cast<float>(CornerSteps);
            made[static_cast<size_t>(i)] = {std::cos(angle), std::sin(angle)};
        }
        return made;
    }();
    return directions;
}

// Collects the triangles of one shape before they go to the painter.
class ShapeMesh {
  public:
    explicit ShapeMesh(const Brush& brush) : m_Brush(brush) {}

    // Adds points around the rectangle, counter-clockwise, `grow` units outside of its edge. Returns the
    // index of the first one. All rings with the same radius and corners have the same number of points, so
    // they can be joined.
    uint16_t AddRing(const Rect& rect, float radius, Brush::Corners corners, float grow, Color color) {
        const auto first = static_cast<uint16_t>(m_Vertices.size());
        const auto add = [&](Vector2 point) { m_Vertices.push_back({m_Brush.ToPixels(point), {}, color}); };
        const float turn = std::min({radius, rect.width / 2.0f, rect.height / 2.0f});
        const float reach = std::max(turn + grow, 0.0f);
        // `right` and `up` turn with each corner, as if it were the upper right one.
        Vector2 right{1.0f, 0.0f};
        for (const Vector2 at :
             {rect.Max(), Vector2(rect.x, rect.Max().y), rect.Min(), Vector2(rect.Max().x, rect.y)}) {
            const Vector2 up{-right.y, right.x};
            const bool isTop = at.y != rect.y;
            if (turn > 0.0f && (corners & (isTop ? Brush::TopCorners : Brush::BottomCorners)))
                for (const Vector2 to : CornerDirections())
                    add(at - (right + up) * turn + (right * to.x + up * to.y) * reach);
            else
                add(at + (right + up) * grow);
            right = up;
        }
        m_RingSize = static_cast<uint16_t>(m_Vertices.size() - first);
        return first;
    }
    void FillRing(uint16_t first) {
        for (uint16_t i = 2; i < m_RingSize; i++) Triangle(first, first + i - 1, first + i);
    }
    // Fills the area between two rings.
    void JoinRings(uint16_t inner, uint16_t outer) {
        for (uint16_t i = 0; i < m_RingSize; i++) {
            const int next = (i + 1) % m_RingSize;
            Triangle(inner + i, outer + i, outer + next);
            Triangle(inner + i, outer + next, inner + next);
        }
    }
    void Paint() const {
        m_Brush.painter.Triangles(nullptr, m_Vertices.data(), m_Vertices.size(), m_Indices.data(),
                                  m_Indices.size());
    }

  private:
    void Triangle(int a, int b, int c) {
        for (const int index : {a, b, c}) m_Indices.push_back(static_cast<uint16_t>(index));
    }

    const Brush& m_Brush;
    std::vector<PaintVertex> m_Vertices;
    std::vector<uint16_t> m_Indices;
    uint16_t m_RingSize = 0;
};

}  // namespace

// Applies `light` and `alpha` to a color. More light makes a color brighter rather than whiter, which keeps
// its hue. A color that can't get brighter becomes paler instead, because clipping one channel would change
// the hue.
Color Brush::Tinted(Color color) const {
    const float brightest = std::max({color.r, color.g, color.b, 0.01f});
    const float gain = std::min(1.0f + light, std::max(1.0f / brightest, 1.0f));
    const float white = std::max(0.5f * light, 0.0f) + 0.8f * (1.0f + light - gain);
    const auto lit = [&](float channel) { return std::lerp(channel * gain, 1.0f, white); };
    return {lit(color.r), lit(color.g), lit(color.b), color.a * alpha};
}

// The edge fades over one pixel, half of it on each side. So it looks smooth without antialiasing by the
// graphics card.
void Brush::Fill(const Rect& rect, Color color, float radius, Corners corners) const {
    const Color tinted = Tinted(color);
    if (tinted.a <= 0.0f || rect.width <= 0.0f || rect.height <= 0.0f) return;
    const float half = 0.5f / PixelsPerUnit();
    ShapeMesh mesh(*this);
    const uint16_t inner = mesh.AddRing(rect, radius, corners, -half, tinted);
    const uint16_t outer = mesh.AddRing(rect, radius, corners, half, tinted.WithAlpha(0.0f));
    mesh.FillRing(inner);
    mesh.JoinRings(inner, outer);
    mesh.Paint();
}

void Brush::Frame(const Rect& rect, Color color, float width, float radius, Corners corners) const {
    const Color tinted = Tinted(color);
    if (tinted.a <= 0.0f || width <= 0.0f) return;
    const float half = 0.5f / PixelsPerUnit();
    // The outer edge, the frame itself and its inner edge, as the areas between four rings.
    const float steps[] = {half, -half, half - width, -half - width};
    const float alphas[] = {0.0f, tinted.a, tinted.a, 0.0f};
    ShapeMesh mesh(*this);
    uint16_t outer = 0;
    for (int i = 0; i < 4; i++) {
        const uint16_t ring = mesh.AddRing(rect, radius, corners, steps[i], tinted.WithAlpha(alphas[i]));
        if (i > 0) mesh.JoinRings(ring, outer);
        outer = ring;
    }
    mesh.Paint();
}

void Brush::Shadow(const Rect& rect, Color color, float size, float radius) const {
    const Color tinted = Tinted(color);
    ShapeMesh mesh(*this);
    uint16_t inner = mesh.AddRing(rect, radius, AllCorners, -size / 2.0f, tinted);
    mesh.FillRing(inner);
    // The shadow fades from half of `size` inside the edge to `size` outside.
    constexpr int Steps = 5;
    for (int i = 1; i <= Steps; i++) {
        const float fraction = static_cast<float>(i) / Steps;
        const float left = (1.0f - fraction) * (1.0f - fraction);
        const uint16_t outer = mesh.AddRing(rect, radius, AllCorners, size * (fraction * 1.5f - 0.5f),
                                            tinted.WithAlpha(tinted.a * left));
        mesh.JoinRings(inner, outer);
        inner = outer;
    }
    mesh.Paint();
}

void Brush::Picture(const Texture* texture, const Rect& rect, const Rect& source, Color color) const {
    const Color tinted = Tinted(color);
    if (tinted.a <= 0.0f) return;
    const Vector2 low = rect.Min(), high = rect.Max(), from = source.Min(), to = source.Max();
    const PaintVertex vertices[] = {{ToPixels(low), from, tinted},
                                    {ToPixels({high.x, low.y}), {to.x, from.y}, tinted},
                                    {ToPixels(high), to, tinted},
                                    {ToPixels({low.x, high.y}), {from.x, to.y}, tinted}};
    constexpr uint16_t Indices[] = {0, 1, 2, 0, 2, 3};
    painter.Triangles(texture, vertices, 4, Indices, 6);
}

void Brush::NineSlice(const Texture& texture, const Rect& rect, float border, Color color) const {
    const Vector2 size(static_cast<float>(texture.Width()), static_cast<float>(texture.Height()));
    const float cut = std::min({border, rect.width / 2.0f, rect.height / 2.0f});
    const float xs[] = {rect.x, rect.x + cut, rect.Max().x - cut, rect.Max().x};
    const float ys[] = {rect.y, rect.y + cut, rect.Max().y - cut, rect.Max().y};
    const float us[] = {0.0f, border / size.x, 1.0f - border / size.x, 1.0f};
    const float vs[] = {0.0f, border / size.y, 1.0f - border / size.y, 1.0f};
    for (int y = 0; y < 3; y++)
        for (int x = 0; x < 3; x++)
            Picture(&texture, Rect::FromCorners({xs[x], ys[y]}, {xs[x + 1], ys[y + 1]}),
                    Rect::FromCorners({us[x], vs[y]}, {us[x + 1], vs[y + 1]}), color);
}

void Brush::Text(const TextLayout& layout, Vector2 upperLeft, float pixelsPerUnit) const {
    Brush inPixels = *this;
    inPixels.right = right * (1.0f / pixelsPerUnit);
    inPixels.up = up * (1.0f / pixelsPerUnit);
    inPixels.origin = ToPixels(upperLeft);
    // Text is sharpest at the size and at the whole pixels for which its letters were drawn.
    const bool isUpright =
        std::abs(inPixels.right.x - 1.0f) < 1e-3f && std::abs(inPixels.up.y - 1.0f) < 1e-3f;
    if (isUpright) inPixels.origin = {std::round(inPixels.origin.x), std::round(inPixels.origin.y)};
    for (const TextLayout::Glyph& glyph : layout.glyphs)
        inPixels.Picture(glyph.texture, glyph.rect, glyph.source, glyph.color);
}

}  // namespace engine
