#include "physics/bodies/SegmentMotionRef.h"

#include <gtest/gtest.h>

#include <cmath>

#include "physics/solver/SolverEdge.h"

namespace {

using Kelo::Math::Vec2;
using Kelo::Physics::Solver::Motion;
using Kelo::Physics::Solver::SegmentMotionRef;
using Kelo::Physics::Solver::SolverEdge;
using Kelo::Physics::Solver::SolverNode;

// A segment of 3 metres. A mass of 0 means a fixed node, around which the segment turns.
TEST(SegmentMotionRef, MassAndCentreComeFromTheNodes) {
    struct Case {
        // `comT` is the centre of mass as a share of the way from node 0 to node 1.
        float mass0, mass1;
        float comT, invMass, invInertia;
    };
    for (const Case& c :
         {Case{0.0f, 2.0f, 0.0f, 0.0f, 1.0f / 18.0f}, Case{2.0f, 0.0f, 1.0f, 0.0f, 1.0f / 18.0f},
          Case{2.0f, 2.0f, 0.5f, 0.25f, 1.0f / 9.0f}, Case{0.0f, 0.0f, 0.5f, 0.0f, 0.0f}}) {
        SolverEdge edge;
        edge.length = 3.0f;
        SolverNode node0, node1;
        node0.invMass = c.mass0 == 0.0f ? 0.0f : 1.0f / c.mass0;
        node1.invMass = c.mass1 == 0.0f ? 0.0f : 1.0f / c.mass1;
        SegmentMotionRef segment;
        Motion motion;
        segment.ComputeEdge_ComT_Mass_Inertia(edge, node0, node1, motion);
        EXPECT_EQ(segment.comT, c.comT);
        EXPECT_EQ(motion.invMass, c.invMass);
        EXPECT_FLOAT_EQ(motion.invInertia, c.invInertia);
    }
}

// Angles must go on past half a turn: 3.1 is followed by -3.1 plus a full turn.
TEST(SegmentMotionRef, TurnsOnAndHandsBackWhatItGot) {
    SolverNode nodes[2];
    const auto turnTo = [&](float angle) { nodes[1].pos = {std::cos(angle), std::sin(angle)}; };
    SegmentMotionRef segment;
    segment.comT = 0.25f;
    segment.worldIdx0 = 0;
    segment.worldIdx1 = 1;
    Motion motion;
    motion.invInertia = 1.0f;
    turnTo(3.1f);
    segment.ConvertNodesToMotion_InSolver_ComOnly(nodes, motion);
    turnTo(-3.1f);
    segment.ConvertNodesToMotion_InSolver_ComOnly(nodes, motion);
    EXPECT_NEAR(motion.angle, -3.1f + 6.2831855f, 1e-5f);
    // as if it had moved there from the former angle
    nodes[1].vel = nodes[1].pos - Vec2(std::cos(3.1f), std::sin(3.1f));
    segment.ConvertNodesToMotion_InSolver(nodes, motion, 2.0f);
    EXPECT_NEAR(motion.angle, -3.1f + 6.2831855f, 1e-5f);
    EXPECT_NEAR(motion.angVel, 2.0f * (6.2831855f - 6.2f), 1e-5f);
    nodes[1].vel = {};

    segment.CacheLevers(nodes[1].pos - nodes[0].pos);
    segment.UpdateNodeVelocities_SegmentFast({0.3f, -0.2f}, 0.05f, nodes, 1.0f);
    segment.ConvertNodesToMotion_InSolver_VelOnly(nodes, motion, 1.0f);
    EXPECT_NEAR(motion.linVel.x, 0.3f, 1e-6f);
    EXPECT_NEAR(motion.linVel.y, -0.2f, 1e-6f);
    EXPECT_NEAR(motion.angVel, 0.05f, 1e-6f);
    motion.invInertia = 0.0f;
    segment.ConvertNodesToMotion_InSolver_VelOnly(nodes, motion, 1.0f);
    EXPECT_EQ(motion.angVel, 0.0f);
}

}  // namespace
