/*
 * Checks the joint that pins a node of the bridge to a body, with the solver alone and no scene
 * around it. CalcAnchorAndPivot notes once where on the body the node sits. Then, before each
 * step, PrepForSolving takes in the present state of both, after the settings have been applied.
 * One test has a turning platform carry the node, the other lets a node and a loose body share
 * their motion.
 */
#include "physics/joints/DynamicAnchorState.h"

#include <gtest/gtest.h>

#include "tests/physics/solver/SolverWorld.h"

namespace {

using Kelo::Math::Vec2;

// A node is pinned to the rim of a turning platform, and a load hangs from it.
TEST(DynamicAnchor, NodeFollowsItsBody) {
    // Each combination of the solver's options has to hold the node.
    for (int mode = 0; mode < 4; mode++) {
        SolverWorld world;
        // Mode 0 has all options off. Mode 1 adds warm starting of the joint, mode 2 solves it
        // together with the bridge, and mode 3 adds warm starting and post projection for the
        // rest.
        world.settings.dynamicAnchors.useJointWarmstarting = mode != 0;
        world.settings.solveDynamicAnchorsInBridgeSolver = mode >= 2;
        world.settings.warmStarting = world.settings.usePostProjection = mode == 3;
        KeloPhysics::RigidbodyState platform;
        platform.motion.com = {1.0f, 2.0f};
        platform.motion.angVel = 0.001f;
        platform.comTbody = {0.5f, 0.0f};
        world.AddBody(platform);
        const auto node = world.AddNode({3.0f, 2.0f}, 1.0f);
        const auto load = world.AddNode({3.0f, 1.0f}, 1.0f);
        world.AddEdge(node, load, OfStrength(Unbreakable));

        auto& anchor = world.dynamicAnchorStates.emplace_back();
        anchor.CalcAnchorAndPivot(world.bodyStates[0], node->pos());
        // The node is at (3, 2) and the centre of mass at (1, 2), so the pivot is (2, 0). The
        // anchor is measured from the body's origin instead, which takes off comTbody: 2 - 0.5 =
        // 1.5.
        EXPECT_EQ(anchor.anchor, Vec2(1.5f, 0.0f));
        EXPECT_EQ(anchor.pivotInLocal, Vec2(2.0f, 0.0f));
        for (int i = 0; i < 120; i++) {
            world.ApplySettings();
            anchor.PrepForSolving(world.settings, world.bodyStates[0], 0, node->solverNode(), node->worldIdx);
            world.Step();
        }
        const Vec2 pinned = world.bodyStates[0].motion.TransformPoint(anchor.pivotInLocal);
        // A rise of 0.5 on a radius of 2 is a turn of about 0.25 radians. Without this, a platform
        // that stood still would pass as well.
        EXPECT_GT(pinned.y, 2.5f);
        EXPECT_LT(Distance(pinned, node->pos()), 0.01f) << mode;
        // The load must not stretch the edge, or the node could look well held while the weight
        // below it drifts off.
        EXPECT_NEAR(Distance(load->pos(), node->pos()), 1.0f, 0.01f) << mode;
    }
}

// A node of mass 1 pulls a body of mass 3 along. Both end up with a quarter of the node's speed.
TEST(DynamicAnchor, LooseBodyAndNodePullEachOther) {
    for (bool isInBridgeSolver : {false, true}) {
        SolverWorld world;
        // Without gravity, the joint is the only thing that changes either speed.
        world.settings.gravity = {};
        world.settings.dynamicAnchors.useJointWarmstarting = isInBridgeSolver;
        world.settings.solveDynamicAnchorsInBridgeSolver = isInBridgeSolver;
        KeloPhysics::RigidbodyState body;
        body.motion.invMass = 1.0f / 3.0f;
        world.AddBody(body);
        const auto node = world.AddNode({}, 1.0f);
        auto& anchor = world.dynamicAnchorStates.emplace_back();
        anchor.CalcAnchorAndPivot(world.bodyStates[0], node->pos());
        // The node brings a momentum of 1 * 0.04. Shared by the total mass of 1 + 3, that leaves a
        // speed of 0.01 for both.
        node->solverNode().vel = {0.04f, 0.0f};
        for (int i = 0; i < 60; i++) {
            world.ApplySettings();
            anchor.PrepForSolving(world.settings, world.bodyStates[0], 0, node->solverNode(), node->worldIdx);
            world.Step();
        }
        EXPECT_NEAR(node->solverNode().vel.x, 0.01f, 1e-5f) << isInBridgeSolver;
        EXPECT_NEAR(world.bodyStates[0].motion.linVel.x, 0.01f, 1e-5f) << isInBridgeSolver;
        // Equal speeds are not enough: the body must also have caught up with the node's lead from
        // the first steps.
        EXPECT_NEAR(world.bodyStates[0].motion.com.x, node->pos().x, 1e-4f) << isInBridgeSolver;
    }
}

}  // namespace
