/*
 * Puts a single edge under load and checks the stress it reports, when it breaks, and how springs
 * and ropes differ from stiff edges. HangingMass builds the fixed and the free node with the edge
 * between them, and its Run repeats the Step of SolverWorld. Tests change settings or the edge's
 * own fields after construction, and the next Step picks them up. The rope test is the exception:
 * it skips Step and calls the edge solver directly, to see the impulse of a few solver passes
 * alone.
 */
#include "physics/solver/generic/EdgeSolver.h"

#include <gtest/gtest.h>

#include "tests/physics/solver/SolverWorld.h"

namespace {

using Kelo::Physics::EdgePtr;
using Kelo::Physics::Solver::SolverEdge;
using Kelo::Physics::Solver::SolverNode;
using KeloPhysics::EdgeMaterial;

// A mass of 1 hangs on an edge of 1 metre.
struct HangingMass : SolverWorld {
    EdgePtr edge;

    // C++ doesn't define which of the two AddNode calls runs first, so the free node can have
    // either index. Tests reach it through node1 of the edge.
    explicit HangingMass(const EdgeMaterial& material) {
        edge = AddEdge(AddNode({0.0f, 1.0f}, 0.0f), AddNode({0.0f, 0.0f}, 1.0f), material);
    }
    // Returns the stress of the last step only, so a higher peak in an earlier step goes
    // unnoticed.
    float Run(int steps) {
        float load = 0.0f;
        for (int i = 0; i < steps; i++) load = Step();
        return load;
    }
};

TEST(EdgeSolver, EdgeCarriesItsLoadOrBreaks) {
    HangingMass strong(OfStrength(20.0f));
    // A weight of 9.81 is 49% of the strength. Pulled edges have a negative stress.
    EXPECT_NEAR(strong.Run(300), 0.4905f, 0.001f);
    EXPECT_NEAR(strong.edge->stressNormalizedSigned(), -0.4905f, 0.001f);
    EXPECT_NEAR(strong.edge->solverEdge().GetLastFrameForce(strong.settings), 9.81f, 0.02f);
    EXPECT_NEAR(strong.edge->node1->pos().y, 0.0f, 0.01f);
    EXPECT_FALSE(strong.edge->solverEdge().isBroken);

    // The weight is 9.81 / 5 = 1.96 times the strength, but the reported stress ends at exactly 1.
    HangingMass weak(OfStrength(5.0f));
    EXPECT_EQ(weak.Run(5), 1.0f);
    EXPECT_TRUE(weak.edge->solverEdge().isBroken);

    // With breaking switched off, the same overload still reports 1, yet the edge goes on holding
    // the mass in its place.
    HangingMass spared(OfStrength(5.0f));
    spared.areEdgesBreakable = false;
    EXPECT_EQ(spared.Run(60), 1.0f);
    EXPECT_FALSE(spared.edge->solverEdge().isBroken);
    EXPECT_NEAR(spared.edge->node1->pos().y, 0.0f, 0.01f);

    HangingMass pin(OfStrength(5.0f));
    pin.edge->solverEdge().pin_isUnbreakable = true;
    // Pins never break, and their stress isn't reported.
    EXPECT_EQ(pin.Run(60), 0.0f);
    // The edge did carry the mass. The zero above comes from the reporting, not from a missing
    // load.
    EXPECT_GT(pin.edge->solverEdge().sumFullImpulsesInFrame, 0.0f);
}

TEST(EdgeSolver, EdgeWithoutStrengthHasNoLoadUntilItCarries) {
    // Without gravity both load and strength are zero. The stress has to be 0 then, not the NaN of
    // 0 / 0.
    HangingMass idle(OfStrength(0.0f));
    idle.settings.gravity = {};
    EXPECT_EQ(idle.Run(1), 0.0f);
    EXPECT_EQ(idle.edge->stressNormalized(), 0.0f);
    idle.settings.gravity = {0.0f, -9.81f};
    idle.settings.limitImpulsesInSolver = false;
    EXPECT_EQ(idle.Run(2), 1.0f);
}

TEST(EdgeSolver, SpringStretchesByItsConstant) {
    EdgeMaterial spring = OfStrength(Unbreakable);
    spring.isSpring = true;
    spring.springConstant = 100.0f;
    spring.dampingConstant = 1.0f;
    for (float tau : {0.4f, 1.0f}) {
        for (int subIterations : {1, 3}) {
            HangingMass world(spring);
            world.settings.edgeTau = tau;
            world.settings.numEdgeSubIterations = subIterations;
            world.ApplySettings();
            // AddEdge has already cached the stiffness for the default settings. Only a dirty edge
            // gets it computed again in the next Step.
            world.AddDirtyEdge(*world.edge);
            // 1200 steps are 20 seconds, which gives the swinging time to fade before the rest
            // position is compared.
            world.Run(1200);
            // The spring stretches until it carries the weight.
            EXPECT_NEAR(world.edge->node1->pos().y, -9.81f / 100.0f, 0.001f) << tau << " " << subIterations;
        }
    }
}

TEST(EdgeSolver, RopePullsOnlyWhenItWouldOverstretch) {
    struct Case {
        float length;        // of the rope at rest; its ends are 1 metre apart
        float partingSpeed;  // speed of the free end, for each integration
        bool pulls;
    };
    EdgeMaterial rope = OfStrength(Unbreakable);
    rope.isRope = true;
    // The gap after one integration decides. With a length of 1.5, a speed of 0.4 ends at 1.4 and
    // leaves the rope slack, while 0.6 ends at 1.6 and makes it pull. With a length of 0.9 the
    // rope is already overstretched by 0.1, but an approach of 0.5 brings the ends to 0.5 and no
    // pull is needed.
    for (const Case& c : {Case{1.5f, 0.0f, false}, Case{1.5f, 0.4f, false}, Case{1.5f, 0.6f, true},
                          Case{0.9f, 0.0f, true}, Case{0.9f, -0.5f, false}}) {
        HangingMass world(rope);
        world.edge->solverEdge().length = c.length;
        world.edge->node1->solverNode().vel = {0.0f, -c.partingSpeed};
        const Kelo::Physics::Solver::EdgeSolverInput input{
            world.solverEdges, {world.solverNodesAL.begin(), world.solverNodesAL.end()}, world.settings};
        // No Step runs here, so the directions of the edges have to be cached by hand before
        // solving.
        Kelo::Physics::Solver::EdgeSolver::CacheNormals(input, false);
        for (int i = 0; i < 3; i++) Kelo::Physics::Solver::EdgeSolver::SolveVelocityAndPosition(input);
        const float impulse = world.edge->solverEdge().sumFullImpulses;
        EXPECT_EQ(impulse > 0.0f, c.pulls) << c.length << " " << c.partingSpeed;
        EXPECT_GE(impulse, 0.0f);
    }
}

TEST(EdgeSolver, ImpulsesStayBelowTheStrength) {
    for (bool isShared : {false, true}) {
        HangingMass world(OfStrength(20.0f));
        world.settings.useSharedLimitForEntireFrameDuration = isShared;
        // Half a metre per integration asks for far more impulse than the limit of about 20 / 240²
        // = 0.00035, so each integration uses up its whole share, whether the limit is shared over
        // the frame or not.
        world.edge->node1->solverNode().vel = {0.0f, -0.5f};
        world.Run(1);
        const SolverEdge& edge = world.edge->solverEdge();
        // The limit applies to each of the four integrations of a step. It is a thousandth
        // higher than the strength (inSolverImpulseLimitMultiplier).
        const float most = edge.maxImpulsePerIntegration * 4.0f * 1.001f;
        EXPECT_NEAR(edge.sumFullImpulsesInFrame, most, most * 1e-4f);
        EXPECT_TRUE(edge.isForceClamped);
    }
}

}  // namespace
