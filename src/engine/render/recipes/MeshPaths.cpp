/*
 * Turns a few corner points into smooth lines, and lines into strips. Rounding puts a short curve
 * in place of each corner and skips points that coincide with their neighbor. The strip has two
 * points for each point of its path.
 */
#include "engine/render/recipes/MeshPaths.h"

#include <algorithm>

#include "engine/math/Numbers.h"

namespace engine {

std::vector<Vector3> Rounded(std::span<const Vector3> path, const Rounding& settings) {
    if (settings.reaches.empty()) return {path.begin(), path.end()};
    std::vector<Vector3> points;
    const auto add = [&](Vector3 point) {
        const auto isAt = [&](Vector3 other) { return (other - point).LengthSquared() < 1e-8f; };
        if (points.empty() || !(isAt(points.back()) || (settings.isClosed && isAt(points.front()))))
            points.push_back(point);
    };
    const size_t count = path.size();
    for (size_t i = 0; i < count; i++) {
        const Vector3 corner = path[i];
        const Vector3 back = path[(i + count - 1) % count] - corner, on = path[(i + 1) % count] - corner;
        // The ends of an open path stay in place: with a reach of 0 all their curve points
        // coincide, and `add` keeps one.
        const bool isEnd = !settings.isClosed && (i == 0 || i + 1 == count);
        const float reach = isEnd ? 0.0f : settings.reaches[std::min(i, settings.reaches.size() - 1)];
        const Vector3 from = back.Normalized() * std::min(reach, back.Length() / 2.0f);
        const Vector3 to = on.Normalized() * std::min(reach, on.Length() / 2.0f);
        // The share of a full circle by which the path turns here, 0 if it goes straight on. With
        // 24 sides, a turn of 50 degrees gives 3.33 and so 4 pieces.
        const float turns = Atan2(Cross(back, on).Length(), -Dot(back, on)) / (2.0f * Pi);
        const int steps = 1 + static_cast<int>(turns * static_cast<float>(settings.sides));
        // A parabola from one side to the other, which has the corner as its control point.
        for (int step = 0; step <= steps; step++) {
            const float t = static_cast<float>(step) / static_cast<float>(steps);
            add(corner + from * ((1.0f - t) * (1.0f - t)) + to * (t * t));
        }
    }
    return points;
}

std::vector<Vector2> BandAlong(std::span<const Vector3> path, float width) {
    const size_t count = path.size();
    if (count < 2) return {};
    const auto leftOfSide = [&](size_t side) {
        const Vector2 along = (path[side + 1] - path[side]).XY().Normalized();
        return Vector2(-along.y, along.x);
    };
    std::vector<Vector2> outline(2 * count);
    // The right side runs forwards and the left one backwards from the end of the list, which
    // makes one closed loop.
    for (size_t i = 0; i < count; i++) {
        // At a right angle the sum of both directions is 1.41 long, so a width of 2 moves the
        // point by 1.41 and each side stays 1 away from the path.
        const Vector2 before = leftOfSide(i > 0 ? i - 1 : 0), after = leftOfSide(std::min(i, count - 2));
        // The 0.3 limits the width at very sharp corners.
        const Vector2 aside = (before + after) * (width / 2.0f / std::max(1.0f + Dot(before, after), 0.3f));
        outline[i] = path[i].XY() - aside;
        outline[2 * count - 1 - i] = path[i].XY() + aside;
    }
    return outline;
}

}  // namespace engine
