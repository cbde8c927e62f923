/*
 * Registers with UberCollisionListener while enabled and turns the events it receives into
 * drawings, provided that its own switch or the shared one is on. An enter event gets its circle
 * and then takes the same path as a stay event, which draws the contact points one after another.
 * Exit events draw nothing.
 */
#include "dev/viewers/DrawingTestCollisionListener.h"

#include "dev/drawing/DebugColors.h"
#include "engine/content/FieldValues.h"
#include "physics/collision/CollisionEvent.h"
#include "physics/glue/listeners/UberCollisionListener.h"

namespace Kelo::Physics {

using KeloPhysics::UberCollisionListener;
using KeloPhysics::Viewers::At;
using KeloPhysics::Viewers::GlDrawer;
namespace Colors = KeloPhysics::Viewers::Colors;

FIELDS_OF(DrawingTestCollisionListener, alwaysEnableVisualization, impulseScale, normalScale,
          showDelayedImpulse, showEstimatedImpulse, showCollisionInfoIdx)

void DrawingTestCollisionListener::Enabled() {
    UberCollisionListener::Register(*this);
}

void DrawingTestCollisionListener::Disabled() {
    UberCollisionListener::Unregister(*this);
}

bool DrawingTestCollisionListener::IsShown() const {
    return UberCollisionListener::enableVisualization || alwaysEnableVisualization;
}

void DrawingTestCollisionListener::OnKeloCollisionEnter(CollisionEvent& e) {
    if (!IsShown()) return;
    GlDrawer::SetColor(Colors::Yellow);
    GlDrawer::DrawCircle(At(e.avgPosition()), 0.5f, 0.0f);
    // Draws the points too, so that a contact shows them from its enter event on.
    OnKeloCollisionStay(e);
}

void DrawingTestCollisionListener::OnKeloCollisionStay(CollisionEvent& e) {
    if (!IsShown()) return;
    for (int i = 0; i < e.numPoints; i++) DrawPoint(e.GetPoint(i), e.collisionInfoIdx_debug);
}

// Impulses are multiplied by impulseScale / 9.81: with the default of 50, an impulse of 1 becomes
// an arrow about 5.1 units long.
void DrawingTestCollisionListener::DrawPoint(const ContactPointInfo& point, int collisionInfoIdx) const {
    constexpr float InverseGravity = 0.101936795f;  // 1 / 9.81
    const float scale = InverseGravity * impulseScale;
    // The offsets are along the world's axes, whichever way the normal points.
    const auto beside = [&](float x, float y) { return At(point.position + Math::Vec2(x, y)); };
    GlDrawer::SetColor(Colors::Red);
    GlDrawer::DrawCircle(At(point.position), 0.2f, 0.0f);
    GlDrawer::SetColor(showDelayedImpulse ? Colors::White : Colors::Yellow);
    GlDrawer::DrawArrow(beside(0.05f, 0.0f),
                        At((showDelayedImpulse ? point.delayedImpactImpulse : point.impulseApplied) * scale));
    // A scale of 0 or less hides the normal.
    if (normalScale > 0.0f) {
        GlDrawer::SetColor(Colors::Green);
        GlDrawer::DrawArrow(beside(0.05f, 0.0f), At(point.normal * normalScale));
    }
    // A point whose impulse has no part along the normal, such as pure friction, gets no estimate.
    if (showEstimatedImpulse && Dot(point.normal, point.impulseApplied) != 0.0f) {
        // Based on the applied impulse even while the arrow shows the delayed one. The line starts
        // half a unit to the side, so that it can be compared with the arrow.
        const Math::Vec2 estimate = point.impulseApplied * point.estimatedImpactImpulseMultiplier * scale;
        GlDrawer::SetColor(Colors::Grey);
        GlDrawer::DrawLine(beside(0.5f, 0.0f), beside(0.5f, 0.0f) + At(estimate));
    }
    // The number belongs to the event, so all points of one event show the same one.
    if (showCollisionInfoIdx)
        GlDrawer::DrawLabel(beside(0.0f, -0.05f), std::to_string(collisionInfoIdx), Colors::Grey);
}

}  // namespace Kelo::Physics
