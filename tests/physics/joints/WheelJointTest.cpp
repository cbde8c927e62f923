/*
 * Hangs a box by a wheel joint with no connected body, lets it swing for 40 steps and checks that
 * its anchor stays in place.
 */
#include "physics/joints/WheelJoint.h"

#include <gtest/gtest.h>

#include "physics/math/GlDrawer.h"
#include "tests/physics/world/WorldScene.h"

using Kelo::Math::Vec2;
using KeloPhysics::Rigidbody;
using KeloPhysics::WheelJoint;

// A joint without a second body hangs the sign at a fixed place.
TEST(WheelJoint, HangsABodyFromAPointOfTheWorld) {
    WorldScene scene;
    Rigidbody& sign = scene.AddBox({3.0f, 5.0f}, {2.0f, 1.0f}, 4.0f);
    WheelJoint& joint = sign.Object().Add<WheelJoint>([](WheelJoint& settings) {
        settings.anchor = {-1.0f, 0.0f};
        settings.prismaticAxis = {0.0f, 3.0f};
        settings.drawGizmos = true;
    });
    EXPECT_EQ(joint.prismaticAxis, Vec2::up);
    EXPECT_EQ(joint.currentTorque(), 0.0f);
    scene.Step(40);
    EXPECT_LT(sign.motion().com.y, 4.5f);
    // The anchor began at {3, 5} + {-1, 0} = {2, 5}, so the centre may fall but this point may
    // not.
    EXPECT_LT(Distance(sign.state().t2 * joint.anchor, {2.0f, 5.0f}), 0.02f);
    EXPECT_EQ(KeloPhysics::Viewers::GlDrawer::Lines().size(), 2u);
}
