/*
 * Collects debug drawing in one queue that the whole program shares. Shapes are broken up into
 * single lines at the moment of the call, and DrawLine appends them with the color they had then.
 * Color, offset and circle points are settings beside the queue, so they outlast Clear. Whoever
 * shows the result reads it back through Lines, Labels and Offset.
 */
#include "physics/math/GlDrawer.h"

#include <algorithm>

#include "engine/math/Numbers.h"
#include "physics/math/Rotation2.h"

namespace KeloPhysics::Viewers {

using engine::Color;
using engine::Vector3;

namespace {

// Runs counter-clockwise from (1, 0) and stops one step before the full turn, so no point comes
// twice: 4 points lie at 0, 90, 180 and 270 degrees.
std::vector<Vector3> UnitCircle(int numPoints) {
    std::vector<Vector3> points;
    for (int i = 0; i < numPoints; ++i) {
        const float angle = 2.0f * engine::Pi * static_cast<float>(i) / static_cast<float>(numPoints);
        points.emplace_back(engine::Cos(angle), engine::Sin(angle));
    }
    return points;
}

struct Queue {
    std::vector<GlDrawer::Line> lines;
    std::vector<GlDrawer::Label> labels;
    Color color = {0.2f, 1.0f, 0.2f, 0.3f};
    Vector3 offset;
    std::vector<Vector3> circlePoints = UnitCircle(24);
};

// Built at the first call, so that code which draws during static initialization finds it ready.
Queue& TheQueue() {
    static Queue queue;
    return queue;
}

}  // namespace

void GlDrawer::Clear() {
    TheQueue().lines.clear();
    TheQueue().labels.clear();
}

void GlDrawer::KeepFirstLines(size_t count) {
    // The minimum keeps resize from adding blank lines: of 10 lines, a count of 4 leaves 4 and a
    // count of 20 leaves all 10. Labels stay.
    TheQueue().lines.resize(std::min(count, Lines().size()));
}

void GlDrawer::InitCirclePoints(int numPoints) {
    // At least one point, because DrawCircle reads the last one.
    TheQueue().circlePoints = UnitCircle(std::max(numPoints, 1));
}

Color GlDrawer::CurrentColor() {
    return TheQueue().color;
}

void GlDrawer::SetColor(Color color) {
    TheQueue().color = color;
}

void GlDrawer::DrawLine(Vector3 from, Vector3 to, Color color) {
    TheQueue().lines.push_back({from, to, color});
}

void GlDrawer::DrawArrow(Vector3 origin, Vector3 direction, Color color) {
    const float length = direction.Length();
    // Without a length there is no direction, and the division below would be by zero.
    if (length == 0.0f) return;
    // A quarter of the arrow, but at most 0.25: a length of 2 has its head from 1.75 on, a length
    // of 0.4 from 0.3 on.
    const float headLength = 0.25f * std::min(1.0f, length);
    const Vector3 headBase = origin + (1.0f - headLength / length) * direction;
    const Vector3 tip = origin + direction;
    const Vector3 halfWidth = Vector3(-direction.y, direction.x).Normalized() * (0.33f * headLength * 0.5f);
    DrawLine(origin, headBase, color);
    DrawLine(tip, headBase + halfWidth, color);
    DrawLine(tip, headBase - halfWidth, color);
    DrawLine(headBase + halfWidth, headBase - halfWidth, color);
}

void GlDrawer::DrawCross(Vector3 position, float size, float angle) {
    const Kelo::Math::Rotation2 turn = Kelo::Math::Rotation2::Rotation_Slow(angle);
    for (Kelo::Math::Vec2 axis : {turn.right(), turn.up()}) {
        const Vector3 arm(axis * (size * 0.5f));
        DrawLine(position - arm, position + arm);
    }
}

void GlDrawer::DrawCircle(Vector3 position, float radius, float angle) {
    const std::vector<Vector3>& circle = TheQueue().circlePoints;
    // Starting at the last point makes the first line close the ring.
    Vector3 previous = position + radius * circle.back();
    for (Vector3 point : circle) {
        const Vector3 current = position + radius * point;
        DrawLine(previous, current);
        previous = current;
    }
    DrawCross(position, 2.0f * radius, angle);
}

void GlDrawer::DrawWireCube(Vector3 position, engine::Quaternion rotation, Vector3 size) {
    // The bits of a corner's number choose its side: 4 for x, 2 for y, 1 for z. Size is applied
    // before the rotation, so it is measured along the cube's own axes.
    const auto corner = [&](int i) {
        const Vector3 side(i & 4 ? 0.5f : -0.5f, i & 2 ? 0.5f : -0.5f, i & 1 ? 0.5f : -0.5f);
        return position + rotation * Scale(size, side);
    };
    for (int i = 0; i < 4; ++i) {
        // Gives 0, 1, 4, 5, the corners without the y bit. Each pass draws one edge along x, one
        // along z and one along y, 12 in all.
        const int lower = i < 2 ? i : i + 2;
        DrawLine(corner(i), corner(i + 4));
        DrawLine(corner(2 * i), corner(2 * i + 1));
        DrawLine(corner(lower), corner(lower + 2));
    }
}

void GlDrawer::DrawWireSquareXY(Vector3 position, Vector3 size) {
    const Vector3 right(size.x * 0.5f, 0.0f), up(0.0f, size.y * 0.5f);
    DrawLine(position - right - up, position + right - up);
    DrawLine(position - right - up, position - right + up);
    DrawLine(position - right + up, position + right + up);
    DrawLine(position + right - up, position + right + up);
}

void GlDrawer::DrawRefFrame(const Kelo::Math::Transform3& t, float size) {
    DrawLine(t.position, t.position + size * (t.rotation * Vector3(1, 0, 0)), {1.0f, 0.0f, 0.0f});
    DrawLine(t.position, t.position + size * (t.rotation * Vector3(0, 1, 0)), {0.0f, 1.0f, 0.0f});
    DrawLine(t.position, t.position + size * (t.rotation * Vector3(0, 0, 1)), {0.0f, 0.0f, 1.0f});
}

void GlDrawer::DrawLabel(Vector3 position, std::string_view label, Color color) {
    // The text is copied, so the caller's string needn't outlive the call.
    TheQueue().labels.push_back({color, position, std::string(label)});
}

// This is the queue itself, not a copy: drawing while going through it can invalidate iterators.
const std::vector<GlDrawer::Line>& GlDrawer::Lines() {
    return TheQueue().lines;
}

const std::vector<GlDrawer::Label>& GlDrawer::Labels() {
    return TheQueue().labels;
}

Vector3 GlDrawer::Offset() {
    return TheQueue().offset;
}

void GlDrawer::SetOffset(Vector3 offset) {
    // Queued positions aren't touched, so a new offset also applies to lines that are already
    // waiting.
    TheQueue().offset = offset;
}

}  // namespace KeloPhysics::Viewers
