/*
 * Draws each joint of the world as its two bodies see it: anchor, axis and limits are carried
 * along by body0, the connected anchor by body1. The gap between the green and the yellow marks is
 * therefore the current offset between the two anchors.
 */
#include "dev/viewers/JointViewer.h"

#include "dev/drawing/DebugColors.h"
#include "engine/content/FieldValues.h"
#include "physics/bodies/Rigidbody.h"
#include "physics/joints/WheelJoint.h"
#include "physics/world/World.h"

namespace KeloPhysics::Viewers {

FIELDS_OF(JointViewer, showJointIndices)

void JointViewer::AfterWorldFixedUpdate() {
    // The cast isn't checked and relies on each joint in the world being a WheelJoint.
    for (const auto& joint : World::instance()->joints)
        Draw(static_cast<const WheelJoint&>(*joint), showJointIndices);
}

void JointViewer::Draw(const WheelJoint& joint, bool showJointIndices) {
    using Kelo::Math::Vec2;
    const RigidbodyState& body = joint.body0->state();
    // The anchor is a point and takes the whole transform, while the axis is a direction and is
    // only rotated.
    const Vec2 anchor = body.t2 * joint.anchor, axis = body.t2.rotation * joint.prismaticAxis;
    GlDrawer::SetColor(Colors::Green);
    if (joint.enablePrismaticMovement) {
        const Vec2 low = anchor + axis * joint.prismaticLimits.x,
                   high = anchor + axis * joint.prismaticLimits.y;
        GlDrawer::DrawLine(At(low), At(high));
        GlDrawer::DrawCross(At(anchor), 0.08f, 0.0f);
        // The factor turns radians into degrees, and the 45 sets these crosses diagonally to the
        // body's axes.
        for (const Vec2 limit : {low, high})
            GlDrawer::DrawCross(At(limit), 0.04f, body.motion.angle * 57.29578f + 45.0f);
    } else {
        GlDrawer::DrawCircle(At(anchor), 0.1f, 0.0f);
    }
    // Without a second body, the connected anchor is already in world coordinates.
    const Vec2 connected =
        joint.body1 ? joint.body1->state().t2 * joint.connectedAnchor : joint.connectedAnchor;
    GlDrawer::SetColor(Colors::Yellow);
    // Without travel the circle is as large as the green one, so the two coincide while the
    // anchors do.
    GlDrawer::DrawCircle(At(connected), joint.enablePrismaticMovement ? 0.02f : 0.1f, 0.0f);
    if (showJointIndices)
        GlDrawer::DrawLabel(At(anchor + axis.rotated90() * 0.05f), std::to_string(joint.worldIdx),
                            Colors::White);
}

}  // namespace KeloPhysics::Viewers
