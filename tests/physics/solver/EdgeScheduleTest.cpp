#include "physics/solver/EdgeSchedule.h"

#include <gtest/gtest.h>

#include <bit>

#include "tests/physics/solver/SolverWorld.h"

namespace {

using Kelo::Physics::EdgePtr;
using Kelo::Physics::Solver::EdgeSchedule;

// A truss with every kind of edge: ropes, springs, a piston, edges at the limit of their strength, and a
// fixed joint in the middle.
struct MixedTruss : SolverWorld {
    static constexpr int NumJoints = 24;

    MixedTruss() {
        settings.numIterations = 6;
        KeloPhysics::EdgeMaterial strong = OfStrength(Unbreakable), weak = OfStrength(30.0f);
        KeloPhysics::EdgeMaterial rope = strong, spring = strong;
        rope.isRope = true;
        spring.isSpring = true;
        spring.springConstant = 500.0f;
        const KeloPhysics::EdgeMaterial* materials[] = {&strong, &rope, &weak, &strong, &spring};
        std::vector<NodePtr> joints;
        for (int i = 0; i < NumJoints; i++)
            joints.push_back(AddNode({0.7f * i, i % 2 * 1.1f}, i % 11 ? 0.5f + 0.1f * i : 0.0f));
        for (int way : {2, 1})
            for (int i = 0; i + way < NumJoints; i++)
                AddEdge(joints[i], joints[i + way], *materials[i * way % std::size(materials)]);
        hydraulicsInSolver.pistons.push_back({.edgeIdx = 15, .deltaLengthPerIntegration = 0.001f});
    }
    std::vector<uint32_t> Bits() const {
        std::vector<uint32_t> bits;
        const auto add = [&](auto... values) { (bits.push_back(std::bit_cast<uint32_t>(values)), ...); };
        for (const auto& node : solverNodesAL) add(node.pos.x, node.pos.y, node.vel.x, node.vel.y);
        for (const auto& edge : solverEdges) {
            add(edge.sumVelImpulses, edge.sumFullImpulses, edge.sumFullImpulsesInFrame);
            add(uint32_t(edge.isForceClamped));
        }
        return bits;
    }
};

// Edges without a common node can be solved at the same time. That has to give exactly the same numbers as
// solving them one after the other, also while edges leave or break.
TEST(EdgeSchedule, GivesTheResultsOfThePlainOrder) {
    MixedTruss plain, sideBySide;
    EdgeSchedule schedule;
    sideBySide.schedule = &schedule;
    int numClamped = 0;
    for (int step = 0; step < 200; step++) {
        for (MixedTruss* truss : {&plain, &sideBySide}) {
            if (step == 50) truss->hydraulicsInSolver.pistons.clear();
            if (step == 100) truss->RemoveEdgeRecord(*truss->edgeHandles[7]);
            if (step == 120) truss->settings.maxLinearVelocity = 0.05f;
            truss->areEdgesBreakable = step < 150;
            truss->Step();
        }
        ASSERT_EQ(plain.Bits(), sideBySide.Bits()) << step;
        for (const auto& edge : plain.solverEdges) numClamped += edge.isForceClamped;
    }
    EXPECT_GT(numClamped, 0);
    EXPECT_FALSE(schedule.Stages().empty());
    EXPECT_LT(schedule.Stages().size(), plain.solverEdges.size() * plain.settings.numIterations / 3);
}

}  // namespace
