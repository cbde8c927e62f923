#include "physics/math/GlDrawer.h"

#include <array>

#include "engine/Numbers.h"
#include "physics/math/Rotation2.h"

namespace KeloPhysics::Viewers {

namespace {

struct Queue {
    std::vector<GlDrawer::Line> lines;
    engine::Color color = {0.2f, 1.0f, 0.2f, 0.3f};
    engine::Vector3 offset;
};

Queue& TheQueue() {
    static Queue queue;
    return queue;
}

constexpr int NumCirclePoints = 24;

std::array<engine::Vector3, NumCirclePoints> UnitCircle() {
    std::array<engine::Vector3, NumCirclePoints> points;
    for (int i = 0; i < NumCirclePoints; ++i) {
        const float angle = 2.0f * engine::Pi * static_cast<float>(i) / NumCirclePoints;
        points[i] = {engine::Cos(angle), engine::Sin(angle)};
    }
    return points;
}

}  // namespace

void GlDrawer::Clear() {
    TheQueue().lines.clear();
}

void GlDrawer::SetColor(engine::Color color) {
    TheQueue().color = color;
}

void GlDrawer::DrawLine(engine::Vector3 from, engine::Vector3 to) {
    TheQueue().lines.push_back({from, to, TheQueue().color});
}

void GlDrawer::DrawCircle(engine::Vector3 position, float radius, float angle) {
    static const std::array<engine::Vector3, NumCirclePoints> circle = UnitCircle();
    engine::Vector3 previous = position + radius * circle.back();
    for (engine::Vector3 point : circle) {
        const engine::Vector3 current = position + radius * point;
        DrawLine(previous, current);
        previous = current;
    }
    const Kelo::Math::Rotation2 turn = Kelo::Math::Rotation2::Rotation_Slow(angle);
    for (Kelo::Math::Vec2 arm : {turn.right() * radius, turn.up() * radius})
        DrawLine(position - engine::Vector3(arm), position + engine::Vector3(arm));
}

const std::vector<GlDrawer::Line>& GlDrawer::Lines() {
    return TheQueue().lines;
}

engine::Vector3 GlDrawer::Offset() {
    return TheQueue().offset;
}

void GlDrawer::SetOffset(engine::Vector3 offset) {
    TheQueue().offset = offset;
}

}  // namespace KeloPhysics::Viewers
