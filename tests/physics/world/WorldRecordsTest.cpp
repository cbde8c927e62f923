/*
 * Checks the bookkeeping behind nodes and edges: handles must keep finding their data while
 * records move, leave or change. Nodes and edges come from SolverWorld, but no step is run, so
 * each change is due to the calls alone. Cached values of edges follow a new mass only after
 * RefreshEdges.
 */
#include "physics/world/WorldRecords.h"

#include <gtest/gtest.h>

#include "tests/physics/solver/SolverWorld.h"

namespace {

using Kelo::Math::Vec2;
using Kelo::Physics::NodeHandle;
using KeloPhysics::MotionType;

TEST(NodeHandle, MassDecidesWhetherItMoves) {
    const auto node = NodeHandle::Create(MotionType::Kinematic, 2.0f, {});
    EXPECT_EQ(node->mass(), 0.0f);
    node->SetKinematic(false);
    EXPECT_EQ(node->solverNode().invMass, 0.5f);
    EXPECT_EQ(node->solverNode().gravityScale, 1.0f);
    node->solverNode().vel = {1.0f, 1.0f};
    // A node that is almost without mass is treated as fixed.
    node->SetMass(0.5e-6f);
    EXPECT_FALSE(node->isDynamic());
    EXPECT_EQ(node->solverNode().vel, Vec2::zero);
    EXPECT_EQ(node->GetMassWhenDynamic(), 0.5e-6f);
}

// Nodes and edges are stored in arrays without gaps. When one leaves, the last one takes its place, and
// everything that refers to it has to follow.
TEST(WorldRecords, RecordsMoveWithTheirHandles) {
    // The nodes start with the indices 0, 1 and 2. Once a has left, c moves from 2 to 0, and the
    // end of bc that pointed to 2 has to point to 0. The segment of bc moves from 1 to 0 in the
    // same way.
    SolverWorld world;
    const auto a = world.AddNode({1.0f, 0.0f}, 1.0f);
    const auto b = world.AddNode({2.0f, 0.0f}, 1.0f);
    const auto c = world.AddNode({5.0f, 0.0f}, 1.0f);
    const auto ab = world.AddEdge(a, b, OfStrength(1.0f));
    const auto bc = world.AddEdge(b, c, OfStrength(2.0f));
    world.AddSegmentRecord(ab);
    world.AddSegmentRecord(bc);
    ab->smoothedStress() = 0.25f;
    bc->smoothedStress() = 0.5f;

    world.RemoveSegmentRecord(*ab);
    // This also takes ab out of the world and out of the edges of b, but the record of a itself is
    // removed separately.
    NodeHandle::DestroyNode(a);
    world.RemoveNodeRecord(*a);
    // Handles that have left keep their last values, although their former places in the arrays
    // now belong to others.
    EXPECT_EQ(a->pos(), Vec2(1.0f, 0.0f));
    EXPECT_EQ(ab->length(), 1.0f);
    EXPECT_EQ(ab->smoothedStress(), 0.25f);
    EXPECT_EQ(ab->worldIdx, -1);
    EXPECT_EQ(c->worldIdx, 0);
    EXPECT_EQ(c->pos(), Vec2(5.0f, 0.0f));
    EXPECT_EQ(bc->length(), 3.0f);
    EXPECT_EQ(bc->maxForce(), 2.0f);
    EXPECT_EQ(bc->smoothedStress(), 0.5f);
    EXPECT_EQ(bc->solverEdge().nodeIdxB, 0);
    EXPECT_EQ(bc->segmentMotionRef().worldIdx1, 0);
    EXPECT_EQ(bc->optional_motion().segment, 0);
    EXPECT_EQ(b->edges, std::vector{bc});
}

TEST(EdgeHandle, FollowsMassAndMaterial) {
    SolverWorld world;
    const auto node = world.AddNode({1.0f, 0.0f}, 2.0f);
    const auto edge = world.AddEdge(world.AddNode({}, 0.0f), node, OfStrength(3.0f));
    // The other end is fixed and adds no inverse mass, so 1 / (0 + 1 / 2) = 2.
    EXPECT_EQ(edge->solverEdge().virtualMass, 2.0f);
    // Saved impulses shrink with the mass, but don't grow with it.
    edge->solverEdge().sumVelImpulses = 8.0f;
    node->SetMass(1.0f);
    world.RefreshEdges();
    // The mass fell from 2 to 1, so the impulse is scaled by a half, from 8 to 4.
    EXPECT_EQ(edge->solverEdge().sumVelImpulses, 4.0f);
    node->SetMass(2.0f);
    world.RefreshEdges();
    EXPECT_EQ(edge->solverEdge().sumVelImpulses, 4.0f);

    edge->OverrideMaterial(std::make_shared<KeloPhysics::EdgeMaterial>(OfStrength(7.0f)));
    EXPECT_EQ(edge->maxForce(), 7.0f);
    // The override leaves the original material untouched, so its strength of 3 returns.
    edge->RestoreMaterial();
    EXPECT_EQ(edge->maxForce(), 3.0f);
}

}  // namespace
