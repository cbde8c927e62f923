#include "engine/render/gl/Ribbon.h"

namespace engine {
namespace {

Vector2 LeftOf(Vector2 from, Vector2 to) {
    const Vector2 along = (to - from).Normalized();
    return {-along.y, along.x};
}

// Finds the vector from a corner to the point where the left edges of its two sides meet, for a line of half
// width 1. Returns false if the corner is so sharp that this vector would be longer than `maxLength`.
bool FindMiter(Vector2 before, Vector2 after, float maxLength, Vector2& miter) {
    const float sum = 1.0f + Dot(before, after);
    if (sum < 1e-3f) return false;
    miter = (before + after) / sum;
    return miter.Length() <= maxLength;
}

}  // namespace

// Each side of the line becomes a quad. `start` and `end` lead from the side's two points to the left edge of
// the line, for a line of half width 1. At a pointed corner, both sides have the same vector, so their quads
// meet there. At a corner that is too sharp, both end at a right angle, and AddCorner fills the gap.
void Ribbon::Add(std::span<const RibbonPoint> points, float maxMiter) {
    const size_t count = points.size();
    if (count < 2) return;
    const bool isClosed = count > 3 && points.front().position == points.back().position;
    std::vector<Vector2> lefts;
    for (size_t i = 0; i + 1 < count; i++)
        lefts.push_back(LeftOf(points[i].position, points[i + 1].position));

    for (size_t i = 0; i + 1 < count; i++) {
        const Vector2 left = lefts[i];
        Vector2 start = left, end = left;
        const auto meet = [&](const RibbonPoint& corner, size_t before, size_t after, Vector2& side) {
            const float half = corner.width / 2.0f;
            if (FindMiter(lefts[before], lefts[after], half > 0.0f ? maxMiter / half : 0.0f, side)) return;
            side = left;
            if (i == before) AddCorner(corner, lefts[before], lefts[after]);
        };
        if (i > 0 || isClosed) meet(points[i], i > 0 ? i - 1 : count - 2, i, start);
        if (i + 2 < count || isClosed) meet(points[i + 1], i, i + 2 < count ? i + 1 : 0, end);

        AddSide(points[i], start, points[i + 1], end);
    }
}

void Ribbon::AddSide(const RibbonPoint& from, Vector2 start, const RibbonPoint& to, Vector2 end) {
    const float next = length + Distance(from.position, to.position);
    const auto first = static_cast<uint16_t>(vertices.size());
    for (const float across : {0.0f, 1.0f}) {
        const float side = across * 2.0f - 1.0f;
        vertices.push_back({from.position + start * (side * from.width / 2.0f), from.depth, length, across});
        vertices.push_back({to.position + end * (side * to.width / 2.0f), to.depth, next, across});
    }
    for (const int corner : {0, 1, 3, 0, 3, 2}) indices.push_back(static_cast<uint16_t>(first + corner));
    length = next;
}

// Fills the gap on the outside of a corner that is cut flat.
void Ribbon::AddCorner(const RibbonPoint& point, Vector2 before, Vector2 after) {
    const float side = Cross(before, after) > 0.0f ? -1.0f : 1.0f;
    const auto first = static_cast<uint16_t>(vertices.size());
    const float half = side * point.width / 2.0f;
    vertices.push_back({point.position, point.depth, length, 0.5f});
    vertices.push_back({point.position + before * half, point.depth, length, side * 0.5f + 0.5f});
    vertices.push_back({point.position + after * half, point.depth, length, side * 0.5f + 0.5f});
    for (int corner = 0; corner < 3; corner++) indices.push_back(static_cast<uint16_t>(first + corner));
}

}  // namespace engine
