#include "physics/bodies/Motion.h"

#include <gtest/gtest.h>

#include "physics/bodies/JointUtil.h"
#include "physics/bodies/NodeHandle.h"

using Kelo::Math::Vec2;
using Kelo::Physics::NodeHandle;
using Kelo::Physics::NodePtr;
using Kelo::Physics::Solver::Motion;
using KeloPhysics::MotionType;

TEST(Motion, OfAClusterFollowsItsKinematicNodes) {
    // Two joined nodes of mass 2 around (5, 1), like a dumb-bell. They move to the right with 0.5 and turn
    // with 0.1.
    NodePtr nodes[] = {NodeHandle::Create(MotionType::Dynamic, 2.0f, {4.0f, 1.0f}),
                       NodeHandle::Create(MotionType::Dynamic, 2.0f, {6.0f, 1.0f})};
    const NodeHandle* const cluster[] = {nodes[0].get(), nodes[1].get()};
    const float radii[] = {1.0f, 1.0f};
    // The masses follow from the usual formulas: without kinematic nodes the centre is in the middle, with
    // one the cluster turns around it, and with two it can't turn.
    struct Case {
        int numKinematic;
        bool pointMassesHaveInertia;
        Vec2 com, linVel;
        float invMass, invInertia, angVel;
    };
    for (const Case& c : {Case{0, false, {5.0f, 1.0f}, {0.5f, 0.0f}, 0.25f, 0.25f, 0.1f},
                          Case{0, true, {5.0f, 1.0f}, {0.5f, 0.0f}, 0.25f, 1.0f / 6.0f, 0.4f / 6.0f},
                          Case{1, false, {4.0f, 1.0f}, {0.5f, -0.1f}, 0.0f, 0.125f, 0.1f},
                          Case{2, false, {6.0f, 1.0f}, {0.5f, 0.1f}, 0.0f, 0.0f, 0.0f}}) {
        for (int i = 0; i < c.numKinematic; i++) nodes[i]->SetKinematic(true);
        nodes[0]->solverNode().vel = {0.5f, -0.1f};
        nodes[1]->solverNode().vel = {0.5f, 0.1f};
        const Motion motion =
            Motion::ComputeFromPointMasses2D(cluster, radii, 90.0f, c.pointMassesHaveInertia);
        EXPECT_EQ(motion.com, c.com);
        EXPECT_EQ(motion.linVel, c.linVel);
        EXPECT_FLOAT_EQ(motion.angle, 1.5707963f);
        EXPECT_EQ(motion.invMass, c.invMass);
        EXPECT_FLOAT_EQ(motion.invInertia, c.invInertia);
        EXPECT_FLOAT_EQ(motion.angVel, c.angVel);
    }
}

// An angular impulse of 3 divided by the common inertia; the body with half the inertia turns twice as fast.
TEST(Motion, ATwistTurnsTheLighterOneMore) {
    Motion motions[2];
    motions[0].invInertia = 0.5f;
    motions[1].invInertia = 0.25f;
    const float impulse = 3.0f / Kelo::Physics::Solver::JointUtil::ComputeInverseVirtualRotationalInertiaOnly(
                                     motions[0], motions[1]);
    motions[0].ApplyAngularImpulse(impulse);
    motions[1].ApplyAngularImpulse(-impulse);
    EXPECT_EQ(motions[0].angVel, 2.0f);
    EXPECT_EQ(motions[1].angVel, -1.0f);
}
