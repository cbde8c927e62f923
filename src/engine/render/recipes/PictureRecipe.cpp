#include "engine/render/recipes/PictureRecipe.h"

#include <algorithm>
#include <limits>

#include "engine/content/FieldValues.h"
#include "engine/math/Numbers.h"
#include "engine/render/Texture.h"

namespace engine {

FIELDS_OF(PictureShape, rectangle, corner, center, radius, outline, isOpen, fill, line, lineWidth, softness,
          cuts)
FIELDS_OF(PictureRecipe, width, height, repeats, hasMipmaps, base, shapes)

namespace {

float DistanceToOutline(const std::vector<Vector2>& outline, Vector2 p, bool isOpen) {
    float nearest = std::numeric_limits<float>::max();  // squared
    bool isInside = false;
    for (size_t i = 0; i < outline.size(); i++) {
        const Vector2 a = outline[i], b = outline[(i + 1) % outline.size()];
        if (!isOpen && (a.y > p.y) != (b.y > p.y) && p.x < a.x + (b.x - a.x) * (p.y - a.y) / (b.y - a.y))
            isInside = !isInside;
        if (isOpen && i + 1 == outline.size()) break;
        const float lengthSquared = (b - a).LengthSquared();
        const float share = lengthSquared > 0.0f ? Clamp01(Dot(p - a, b - a) / lengthSquared) : 0.0f;
        nearest = std::min(nearest, (a + (b - a) * share - p).LengthSquared());
    }
    return isInside ? -std::sqrt(nearest) : std::sqrt(nearest);
}

float DistanceToRectangle(const Rect& rectangle, float corner, Vector2 p) {
    const Vector2 half = rectangle.Size() * 0.5f, away = p - rectangle.Center();
    const Vector2 q(std::fabs(away.x) - half.x + corner, std::fabs(away.y) - half.y + corner);
    const Vector2 outside(std::max(q.x, 0.0f), std::max(q.y, 0.0f));
    return outside.Length() + std::min(std::max(q.x, q.y), 0.0f) - corner;
}

// Over what stands there, both with plain alpha.
void Cover(Color& below, Color above) {
    const float alpha = above.a + below.a * (1.0f - above.a);
    if (alpha <= 0.0f) return;
    const float share = above.a / alpha;
    below = LerpUnclamped(below, above, share).WithAlpha(alpha);
}

Color RimColor(const PictureShape& shape) {
    return shape.lineWidth > 0.0f ? shape.line : shape.fill;
}

// Farther off, a shape has no say in a pixel.
Rect ReachOf(const PictureShape& shape) {
    constexpr float Bleed = 8.0f;
    const Vector2 margin = Vector2(1.0f, 1.0f) * (shape.lineWidth / 2.0f + shape.softness + Bleed);
    const Rect bounds = shape.Bounds();
    return Rect::FromCorners(bounds.Min() - margin, bounds.Max() + margin);
}

struct DrawnPixel {
    Color color;
    // Unseen pixels take the nearest shape's color: they are mixed in when the picture is made smaller.
    Color nearest;
    float nearestDistance = std::numeric_limits<float>::max();

    void Add(const PictureShape& shape, float distance) {
        const auto coverage = [&](float d) { return Clamp01(0.5f - d / std::max(shape.softness, 0.01f)); };
        if (shape.cuts)
            color.a *= 1.0f - coverage(distance);
        else if (!shape.isOpen)
            Cover(color, shape.fill.WithAlpha(shape.fill.a * coverage(distance)));
        const float edge = std::fabs(distance) - shape.lineWidth / 2.0f;
        if (shape.lineWidth > 0.0f) Cover(color, shape.line.WithAlpha(shape.line.a * coverage(edge)));
        if (shape.cuts || distance - shape.lineWidth / 2.0f >= nearestDistance) return;
        nearestDistance = distance - shape.lineWidth / 2.0f;
        nearest = RimColor(shape);
    }
};

}  // namespace

float PictureShape::DistanceTo(Vector2 place) const {
    if (!outline.empty()) return DistanceToOutline(outline, place, isOpen);
    if (radius > 0.0f) return Distance(place, center) - radius;
    return DistanceToRectangle(rectangle, corner, place);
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
    std::vector<std::pair<const PictureShape*, Rect>> reaches;
    for (const PictureShape& shape : shapes) reaches.emplace_back(&shape, ReachOf(shape));
    const Color farOff = shapes.empty() ? Color::Clear() : RimColor(shapes.front());

    auto inRow = reaches;
    for (int y = 0; y < blank.Height(); y++) {
        const float row = static_cast<float>(y) + 0.5f;
        inRow = reaches;
        std::erase_if(inRow,
                      [&](const auto& reach) { return row < reach.second.y || row > reach.second.Max().y; });
        for (int x = 0; x < blank.Width(); x++) {
            const Vector2 place(static_cast<float>(x) + 0.5f, row);
            DrawnPixel pixel{.color = base ? base->GetPixel(x, y) : Color::Clear(), .nearest = farOff};
            for (const auto& [shape, reach] : inRow)
                if (reach.Contains(place)) pixel.Add(*shape, shape->DistanceTo(place));
            blank.SetPixel(x, y, pixel.color.a > 0.0f ? pixel.color : pixel.nearest.WithAlpha(0.0f));
        }
    }
}

}  // namespace engine
