/*
 * Draws the contacts of a solved step one by one, at several depths close to each other, and adds
 * the impulse part only where an impulse was applied in the frame.
 */
#include "dev/viewers/ContactPointViewer.h"

#include "dev/drawing/DebugColors.h"
#include "engine/content/FieldValues.h"
#include "physics/collision/CollisionInfo.h"

namespace KeloPhysics::Viewers {

FIELDS_OF(ContactPointViewer, impulseScale, onlyShowImpulses, drawNormalArrows)

void ContactPointViewer::AfterSolve(std::span<const CollisionInfo> contacts) {
    for (const CollisionInfo& info : contacts) Draw(info);
}

void ContactPointViewer::Draw(const CollisionInfo& info) const {
    const Vec2 point0 = info.contactPoint0, point1 = info.contactPoint1, halfNormal = info.normal * 0.5f;
    float z = -0.01f;
    if (!onlyShowImpulses) GlDrawer::DrawLine(At(point0, z), At(point1, z), Colors::Green);
    // Friction alone also brings up the circle, but only the normal impulse moves it, so the
    // circle then sits on point0.
    if (info.sumVelImpulses_InFrame != 0.0f || info.sumFrictionImpulses_InFrame != 0.0f) {
        // With a normal of length 1 and the default scale of 10, an impulse of 0.2 puts the circle
        // 0.5 * 0.2 * 10 = 1 unit from point0.
        const Vec2 tip = point0 + halfNormal * info.sumVelImpulses_InFrame * impulseScale;
        GlDrawer::SetColor(onlyShowImpulses ? Colors::White : Colors::Magenta);
        GlDrawer::DrawCircle(At(tip, z), 0.1f, 0.0f);
        GlDrawer::DrawLine(At(point0, z), At(tip, z));
    }
    if (!onlyShowImpulses) {
        GlDrawer::DrawLine(At(point0, z), At(point0 + halfNormal, z), Colors::Blue);
        GlDrawer::SetColor(Colors::White);
        GlDrawer::DrawCross(At(point0, -0.02f), 0.2f, 0.0f);
        // z keeps this value for the yellow arrow below, which is drawn at -0.01 if only impulses
        // are shown.
        z = -0.03f;
        GlDrawer::SetColor(Colors::Red);
        GlDrawer::DrawCross(At(point1, z), 0.2f, 0.0f);
    }
    if (!drawNormalArrows) return;
    GlDrawer::SetColor(Colors::Yellow);
    GlDrawer::DrawArrow(At(point0, z), At(halfNormal));
}

}  // namespace KeloPhysics::Viewers
