#include "engine/render/recipes/PictureRecipe.h"

#include <algorithm>
#include <limits>
#include <optional>

#include "engine/content/FieldValues.h"
#include "engine/math/Numbers.h"
#include "engine/render/Texture.h"

namespace engine {

FIELDS_OF(PictureShape, rectangle, corner, center, radius, outline, isOpen, fill, line, lineWidth, softness,
          cuts)
FIELDS_OF(PictureRecipe, width, height, repeats, hasMipmaps, base, shapes)

namespace {

// Returns the distance to the outline; it is negative inside, unless the outline is open.
float DistanceToOutline(const std::vector<Vector2>& outline, Vector2 p, bool isOpen) {
    float nearest = std::numeric_limits<float>::max();  // squared
    bool isInside = false;
    for (size_t i = 0; i < outline.size(); i++) {
        const Vector2 a = outline[i], b = outline[(i + 1) % outline.size()];
        if (!isOpen && (a.y > p.y) != (b.y > p.y) && p.x < a.x + (b.x - a.x) * (p.y - a.y) / (b.y - a.y))
            isInside = !isInside;
        if (isOpen && i + 1 == outline.size()) break;
        const float lengthSquared = (b - a).LengthSquared();
        const float fraction = lengthSquared > 0.0f ? Clamp01(Dot(p - a, b - a) / lengthSquared) : 0.0f;
        nearest = std::min(nearest, (a + (b - a) * fraction - p).LengthSquared());
    }
    return isInside ? -std::sqrt(nearest) : std::sqrt(nearest);
}

float DistanceToRectangle(const Rect& rectangle, float corner, Vector2 p) {
    const Vector2 half = rectangle.Size() * 0.5f, away = p - rectangle.Center();
    const Vector2 q(std::fabs(away.x) - half.x + corner, std::fabs(away.y) - half.y + corner);
    const Vector2 outside(std::max(q.x, 0.0f), std::max(q.y, 0.0f));
    return outside.Length() + std::min(std::max(q.x, q.y), 0.0f) - corner;
}

// Puts `above` over `below`. The colors aren't multiplied by their alpha.
void BlendOver(Color& below, Color above) {
    const float alpha = above.a + below.a * (1.0f - above.a);
    if (alpha <= 0.0f) return;
    const float fraction = above.a / alpha;
    below = LerpUnclamped(below, above, fraction).WithAlpha(alpha);
}

Color RimColor(const PictureShape& shape) {
    return shape.lineWidth > 0.0f ? shape.line : shape.fill;
}

// The area in which the shape can change a pixel.
Rect ReachOf(const PictureShape& shape) {
    // Transparent pixels up to this distance take the shape's color, see DrawnPixel::nearest.
    constexpr float Bleed = 8.0f;
    const Vector2 margin = Vector2(1.0f, 1.0f) * (shape.lineWidth / 2.0f + shape.softness + Bleed);
    const Rect bounds = shape.Bounds();
    return Rect::FromCorners(bounds.Min() - margin, bounds.Max() + margin);
}

// The color of a pixel while the shapes are added, from the lowest to the highest.
struct DrawnPixel {
    Color color;
    // The color of the nearest shape, which becomes that of a transparent pixel. When the picture is scaled
    // down, transparent pixels are mixed with their neighbors.
    Color nearest;
    float nearestDistance = std::numeric_limits<float>::max();

    void Add(const PictureShape& shape, float distance) {
        const auto coverage = [&](float d) { return Clamp01(0.5f - d / std::max(shape.softness, 0.01f)); };
        if (shape.cuts)
            color.a *= 1.0f - coverage(distance);
        else if (!shape.isOpen)
            BlendOver(color, shape.fill.WithAlpha(shape.fill.a * coverage(distance)));
        const float edge = std::fabs(distance) - shape.lineWidth / 2.0f;
        if (shape.lineWidth > 0.0f) BlendOver(color, shape.line.WithAlpha(shape.line.a * coverage(edge)));
        if (shape.cuts || distance - shape.lineWidth / 2.0f >= nearestDistance) return;
        nearestDistance = distance - shape.lineWidth / 2.0f;
        nearest = RimColor(shape);
    }
};

// A shape, and what is known about it in one square of the picture.
struct VisibleShape {
    const PictureShape* shape;
    Rect reach;
    // Set if the shape's edges are so far away that one distance is enough for all pixels.
    std::optional<float> distance = {};
    bool hidesAllBelow = false;
};

struct Square {
    int x, y, size;
};

// Draws a picture in squares, because most pixels are far from any edge. Each square only needs the shapes
// that are visible in it. Squares with edges are divided into smaller ones.
class PictureDrawer {
  public:
    static constexpr int MaxSquare = 64, MinSquare = 4;

    PictureDrawer(Texture& picture, const PictureRecipe& recipe)
        : m_Picture(picture),
          m_Base(recipe.base.get()),
          m_DefaultColor(recipe.shapes.empty() ? Color::Clear() : RimColor(recipe.shapes.front())),
          m_HasCuts(std::ranges::any_of(recipe.shapes, &PictureShape::cuts)) {}

    void Draw(Square square, std::vector<VisibleShape> shapes, bool hasFullBase = false) const {
        if (square.x >= m_Picture.Width() || square.y >= m_Picture.Height()) return;
        hasFullBase = hasFullBase || HasFullBase(square);
        RemoveHiddenShapes(square, shapes, hasFullBase);
        const bool isUniform =
            std::ranges::all_of(shapes, [](const auto& here) { return here.distance.has_value(); });
        if (shapes.empty() && hasFullBase) return CopyBase(square);
        if (isUniform && !shapes.empty() && shapes.front().hidesAllBelow) return Fill(square, shapes);
        if (square.size == MinSquare) return DrawPixels(square, shapes);
        const int half = square.size / 2;
        for (const int y : {square.y, square.y + half})
            for (const int x : {square.x, square.x + half}) Draw({x, y, half}, shapes, hasFullBase);
    }

  private:
    // Returns whether the base picture has no transparent pixel in this square.
    bool HasFullBase(Square square) const {
        if (!m_Base || m_Base->Width() != m_Picture.Width() || m_Base->Height() != m_Picture.Height())
            return false;
        for (int y = square.y; y < TopOf(square); y++)
            for (int x = square.x; x < RightOf(square); x++)
                if (m_Base->Pixels()[ByteIndexOf(x, y) + 3] == 0) return false;
        return true;
    }

    void CopyBase(Square square) const {
        const auto length = 4 * static_cast<size_t>(RightOf(square) - square.x);
        for (int y = square.y; y < TopOf(square); y++)
            std::copy_n(m_Base->Pixels() + ByteIndexOf(square.x, y), length,
                        m_Picture.Pixels() + ByteIndexOf(square.x, y));
    }

    // Removes the shapes that aren't visible in the square. If a pixel may stay transparent, all are kept,
    // because it takes the color of the nearest shape, and that may be any.
    void RemoveHiddenShapes(Square square, std::vector<VisibleShape>& shapes, bool isCovered) const {
        const auto size = static_cast<float>(square.size);
        const Rect area{static_cast<float>(square.x), static_cast<float>(square.y), size, size};
        std::erase_if(shapes, [&](const VisibleShape& here) { return !here.reach.Overlaps(area); });
        if (m_HasCuts) return;
        std::vector<VisibleShape> seen;
        for (size_t i = shapes.size(); i-- > 0 && (seen.empty() || !seen.back().hidesAllBelow);) {
            VisibleShape here = shapes[i];
            const PictureShape& shape = *here.shape;
            const float distance = here.distance ? *here.distance : shape.DistanceTo(area.Center());
            // `blur` includes the way from the middle of the square to its corners.
            const float line = 0.5f * shape.lineWidth, blur = 0.71f * size + 0.5f * shape.softness + 0.1f;
            if (!here.distance && distance > line + blur) continue;
            const bool isInside = here.distance || distance < -line - blur;
            const bool isOnLine = shape.line.a == 1.0f && std::fabs(distance) < line - blur;
            if (isInside || isOnLine) here.distance = distance;
            here.hidesAllBelow |= isOnLine || (isInside && shape.fill.a == 1.0f);
            isCovered |= isOnLine || (isInside && shape.fill.a > 0.0f);
            seen.push_back(here);
        }
        if (isCovered) shapes.assign(seen.rbegin(), seen.rend());
    }

    void DrawPixels(Square square, const std::vector<VisibleShape>& shapes) const {
        for (int y = square.y; y < TopOf(square); y++)
            for (int x = square.x; x < RightOf(square); x++) m_Picture.SetPixel(x, y, ColorAt(x, y, shapes));
    }

    // Gives all pixels the color of the first one.
    void Fill(Square square, const std::vector<VisibleShape>& shapes) const {
        m_Picture.SetPixel(square.x, square.y, ColorAt(square.x, square.y, shapes));
        uint8_t color[4];
        std::copy_n(m_Picture.Pixels() + ByteIndexOf(square.x, square.y), 4, color);
        for (int y = square.y; y < TopOf(square); y++)
            for (int x = square.x; x < RightOf(square); x++)
                std::copy_n(color, 4, m_Picture.Pixels() + ByteIndexOf(x, y));
    }

    int TopOf(Square square) const { return std::min(square.y + square.size, m_Picture.Height()); }
    int RightOf(Square square) const { return std::min(square.x + square.size, m_Picture.Width()); }
    size_t ByteIndexOf(int x, int y) const {
        return 4 * (static_cast<size_t>(y) * static_cast<size_t>(m_Picture.Width()) + static_cast<size_t>(x));
    }

    Color ColorAt(int x, int y, const std::vector<VisibleShape>& shapes) const {
        const Vector2 point(static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f);
        DrawnPixel pixel{.color = m_Base ? m_Base->GetPixel(x, y) : Color::Clear(),
                         .nearest = m_DefaultColor};
        for (const VisibleShape& here : shapes)
            if (here.distance || here.reach.Contains(point))
                pixel.Add(*here.shape, here.distance ? *here.distance : here.shape->DistanceTo(point));
        return pixel.color.a > 0.0f ? pixel.color : pixel.nearest.WithAlpha(0.0f);
    }

    Texture& m_Picture;
    const Texture* m_Base;
    Color m_DefaultColor;
    bool m_HasCuts;
};

}  // namespace

float PictureShape::DistanceTo(Vector2 point) const {
    if (!outline.empty()) return DistanceToOutline(outline, point, isOpen);
    if (radius > 0.0f) return Distance(point, center) - radius;
    return DistanceToRectangle(rectangle, corner, point);
}

Rect PictureShape::Bounds() const {
    if (outline.empty())
        return radius > 0.0f ? Rect{center.x - radius, center.y - radius, 2.0f * radius, 2.0f * radius}
                             : rectangle;
    Vector2 low = outline.front(), high = low;
    for (const Vector2 point : outline) {
        low = {std::min(low.x, point.x), std::min(low.y, point.y)};
        high = {std::max(high.x, point.x), std::max(high.y, point.y)};
    }
    return Rect::FromCorners(low, high);
}

std::shared_ptr<Texture> PictureRecipe::Blank() const {
    auto picture = std::make_shared<Texture>(std::clamp(width, 1, 4096), std::clamp(height, 1, 4096));
    picture->wrap = repeats ? Texture::Wrap::Repeat : Texture::Wrap::Clamp;
    picture->hasMipmaps = hasMipmaps;
    return picture;
}

void PictureRecipe::DrawOn(Texture& blank) const {
    std::vector<VisibleShape> all;
    for (const PictureShape& shape : shapes) all.push_back({&shape, ReachOf(shape)});
    const PictureDrawer drawer(blank, *this);
    constexpr int Size = PictureDrawer::MaxSquare;
    for (int y = 0; y < blank.Height(); y += Size)
        for (int x = 0; x < blank.Width(); x += Size) drawer.Draw({x, y, Size}, all);
}

}  // namespace engine
