/*
 * Checks the handles of nodes and edges and the records that the solver keeps for them. A handle
 * finds its record through an index into the world, so the index must follow when records move.
 * The tests for segments treat two nodes as one rigid motion and convert between the two forms.
 * Numbers are small enough to work out by hand, and most are compared exactly.
 */
#include <gtest/gtest.h>

#include "tests/physics/SolverWorld.h"

namespace {

using Kelo::Math::Vec2;
using Kelo::Physics::NodeHandle;
using Kelo::Physics::Solver::Motion;
using Kelo::Physics::Solver::SegmentMotionRef;
using Kelo::Physics::Solver::SolverEdge;
using Kelo::Physics::Solver::SolverNode;
using KeloPhysics::MotionType;

// A kinematic node reports mass 0 but remembers the mass it was given, and gets it back when it is
// set free: 2 becomes an inverse mass of 0.5.
TEST(NodeHandle, MassDecidesWhetherItMoves) {
    const auto node = NodeHandle::Create(MotionType::Kinematic, 2.0f, {});
    EXPECT_EQ(node->mass(), 0.0f);
    node->SetKinematic(false);
    EXPECT_EQ(node->solverNode().invMass, 0.5f);
    EXPECT_EQ(node->solverNode().gravityScale, 1.0f);
    node->solverNode().vel = {1.0f, 1.0f};
    // Too light to be dynamic, so the node stops and stands still. The given mass is remembered
    // all the same.
    node->SetMass(0.5e-6f);
    EXPECT_FALSE(node->isDynamic());
    EXPECT_EQ(node->solverNode().vel, Vec2::zero);
    EXPECT_EQ(node->GetMassWhenDynamic(), 0.5e-6f);
}

TEST(WorldRecords, RecordsMoveWithTheirHandles) {
    SolverWorld world;
    const auto a = world.AddNode({1.0f, 0.0f}, 1.0f);
    const auto b = world.AddNode({2.0f, 0.0f}, 1.0f);
    const auto c = world.AddNode({5.0f, 0.0f}, 1.0f);
    const auto ab = world.AddEdge(a, b, OfStrength(1.0f));
    const auto bc = world.AddEdge(b, c, OfStrength(2.0f));
    world.AppendSegment(ab);
    world.AppendSegment(bc);

    // The edge goes before its node, as its records refer to the node by index.
    world.TakeOutSegment(*ab);
    NodeHandle::DestroyNode(a);
    world.TakeOutNode(*a);
    // Handles outside the world still answer with their last values.
    EXPECT_EQ(a->pos(), Vec2(1.0f, 0.0f));
    EXPECT_EQ(ab->length(), 1.0f);
    EXPECT_EQ(ab->worldIdx, -1);
    // The last record fills the gap: c moves from 2 to 0, and the edge bc from 1 to 0. The indices
    // that bc holds for c have to change as well.
    EXPECT_EQ(c->worldIdx, 0);
    EXPECT_EQ(c->pos(), Vec2(5.0f, 0.0f));
    EXPECT_EQ(bc->length(), 3.0f);
    EXPECT_EQ(bc->maxForce(), 2.0f);
    EXPECT_EQ(bc->solverEdge().nodeIdxB, 0);
    EXPECT_EQ(bc->segmentMotionRef().worldIdx1, 0);
    EXPECT_EQ(bc->optional_motion().segment, 0);
    EXPECT_EQ(b->edges, std::vector{bc});
}

TEST(EdgeHandle, FollowsMassAndMaterial) {
    SolverWorld world;
    const auto node = world.AddNode({1.0f, 0.0f}, 2.0f);
    const auto edge = world.AddEdge(world.AddNode({}, 0.0f), node, OfStrength(3.0f));
    // The fixed end adds no inverse mass: 1 / (0 + 1/2) = 2.
    EXPECT_EQ(edge->solverEdge().virtualMass, 2.0f);
    edge->solverEdge().sumVelImpulses = 8.0f;
    node->SetMass(1.0f);
    world.RefreshEdges();
    // Half the mass halves the stored impulse, from 8 to 4. When the mass grows again below, the
    // impulse isn't scaled back up.
    EXPECT_EQ(edge->solverEdge().sumVelImpulses, 4.0f);
    node->SetMass(2.0f);
    world.RefreshEdges();
    EXPECT_EQ(edge->solverEdge().sumVelImpulses, 4.0f);

    edge->OverrideMaterial(std::make_shared<KeloPhysics::EdgeMaterial>(OfStrength(7.0f)));
    EXPECT_EQ(edge->maxForce(), 7.0f);
    edge->RestoreMaterial();
    EXPECT_EQ(edge->maxForce(), 3.0f);
}

TEST(SegmentMotionRef, MassAndCentreComeFromTheNodes) {
    struct Case {
        float mass0, mass1;
        // comT runs from 0 at the first node to 1 at the second. A single fixed node becomes the
        // centre, and the other turns around it with 2 * 3 * 3 = 18. Two free nodes lie 1.5 from
        // the middle, which gives 2 * 2 * 1.5 * 1.5 = 9.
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
    // From 3.1 to -3.1 is a short turn across the half circle. The angle has to run on to about
    // 3.183 and not jump back by almost a full turn.
    turnTo(-3.1f);
    segment.ConvertNodesToMotion_InSolver_ComOnly(nodes, motion);
    EXPECT_NEAR(motion.angle, -3.1f + 6.2831855f, 1e-5f);

    // The levers have to match the present positions before velocities are passed to the nodes and
    // read back.
    segment.CacheLevers(nodes[1].pos - nodes[0].pos);
    segment.UpdateNodeVelocities_SegmentFast({0.3f, -0.2f}, 0.05f, nodes, 1.0f);
    segment.ConvertNodesToMotion_InSolver_VelOnly(nodes, motion, 1.0f);
    EXPECT_NEAR(motion.linVel.x, 0.3f, 1e-6f);
    EXPECT_NEAR(motion.linVel.y, -0.2f, 1e-6f);
    EXPECT_NEAR(motion.angVel, 0.05f, 1e-6f);
    // Without inverse inertia the motion can't turn, whatever the nodes do.
    motion.invInertia = 0.0f;
    segment.ConvertNodesToMotion_InSolver_VelOnly(nodes, motion, 1.0f);
    EXPECT_EQ(motion.angVel, 0.0f);
}

}  // namespace
