/*
 * Checks complete solver steps: how the settings divide a step, and how falling, speed limits,
 * kinematic nodes, pistons and pins come out of it. Except for the test of the settings, each test
 * fills a SolverWorld, calls Step and reads the result from the handles or from bodyStates.
 * Velocities of nodes and bodies are distances per integration, not per second, so in a step of
 * four integrations a node moves by four times its velocity. Expected values are derived from
 * this.
 */
#include "physics/solver/Solver.h"

#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "tests/physics/solver/SolverWorld.h"

namespace {

using Kelo::Physics::SolverSettings;
using Kelo::Physics::Solver::Motion;
using KeloPhysics::RigidbodyState;

// The mass must not be zero, because both inverses divide by it.
RigidbodyState Body(Kelo::Math::Vec2 com, float mass) {
    RigidbodyState body;
    body.motion.com = com;
    body.motion.invMass = 1.0f / mass;
    body.motion.invInertia = 1.0f / mass;
    return body;
}

// A step of 1/60 s consists of four iterations. Depending on the options, movements are added up once, in
// each iteration or in each part of it.
TEST(SolverSettings, ValuesOfAStep) {
    struct Case {
        bool inIterations;
        bool inSubIterations;
        float deltaTime;
        float edgeDeltaTime;
        int integrations;
        float multiplier;
        float force2Impulse;
    };
    constexpr float Frame = 1.0f / 60.0f;
    constexpr float Quarter = Frame / 4.0f;
    // With three sub-iterations in each of the four iterations, edges are integrated 4 * 3 = 12
    // times, each over 1/720 s. A node's velocity then covers a third of the time that a body's
    // does, hence the multiplier 3. Without integration in the iterations, the option for
    // sub-iterations has no effect: there is one integration over the whole frame, and the impulse
    // of a joint is split among the four iterations.
    for (const Case& c : {Case{true, false, Quarter, Quarter, 4, 1.0f, Quarter * Quarter},
                          Case{true, true, Quarter, Quarter / 3.0f, 12, 3.0f, Quarter * Quarter},
                          Case{false, true, Frame, Frame, 1, 1.0f, Frame * Frame / 4.0f}}) {
        SolverSettings settings;
        settings.frameDeltaTime = Frame;
        settings.numEdgeSubIterations = 3;
        settings.integrateInSolverIterations = c.inIterations;
        settings.testOnly_integrateInEdgeSubIterations = c.inSubIterations;
        settings.CacheValuesForFrame(1.0f);
        EXPECT_EQ(settings.deltaTimeForVelocity, c.deltaTime);
        EXPECT_EQ(settings.deltaTimeForVelocityEdge, c.edgeDeltaTime);
        EXPECT_EQ(settings.numEdgeIntegrationsPerFrame, c.integrations);
        EXPECT_EQ(settings.bridgeContact.nodeToMotionVelocityMultiplier, c.multiplier);
        EXPECT_EQ(settings.joints.force2ImpulseRB, c.force2Impulse);
    }

    // After the start, gravity can grow from nothing to its full strength.
    SolverSettings fading;
    fading.frameDeltaTime = Frame;
    fading.CacheValuesForFrame(0.0f);
    EXPECT_EQ(fading.scaledGravity.y, 0.0f);
    // With the default duration, gravity is already complete after a millisecond.
    fading.CacheValuesForFrame(1e-3f);
    EXPECT_EQ(fading.scaledGravity.y, -9.81f);
    fading.gravityFadeinDuration = 2.0f;
    // 0.5 s of a fade of 2 s gives 0.5 / 2 = a quarter of the gravity.
    fading.CacheValuesForFrame(0.5f);
    EXPECT_FLOAT_EQ(fading.scaledGravity.y, -9.81f / 4.0f);
}

// However often a step is divided, a body falls the same distance in one second, and a pendulum keeps its
// length.
TEST(Solver, EveryDivisionOfTheStepGivesTheSameMotion) {
    // The bits of the mode choose the options: 1 integrates in iterations, 2 in sub-iterations,
    // and 4 turns on both solving nodes last and post projection. Mode 6, for example, has
    // everything but the integration in iterations.
    for (int mode = 0; mode < 8; mode++) {
        SolverWorld world;
        world.settings.integrateInSolverIterations = mode & 1;
        world.settings.testOnly_integrateInEdgeSubIterations = mode & 2;
        world.settings.solveNodesLast = mode & 4;
        world.settings.usePostProjection = mode & 4;
        world.settings.numEdgeSubIterations = 2;
        world.ApplySettings();
        const auto falling = world.AddNode({5.0f, 0.0f}, 2.0f);
        const auto pivot = world.AddNode({0.0f, 0.0f}, 0.0f);
        const auto swinging = world.AddNode({2.0f, 0.0f}, 3.0f);
        world.AddEdge(pivot, swinging, OfStrength(Unbreakable));
        world.AddBody(Body({10.0f, 0.0f}, 4.0f));
        for (int i = 0; i < 60; i++) world.Step();

        // The exact fall is 9.81 / 2 = 4.905. Adding it up in 60 steps is off by up to a sixtieth
        // of that, 0.082, so the tolerance of 0.09 just admits the coarsest division.
        EXPECT_NEAR(falling->pos().y, -4.905f, 0.09f) << mode;
        EXPECT_NEAR(world.bodyStates[0].motion.com.y, -4.905f, 0.09f) << mode;
        EXPECT_NEAR(swinging->pos().magnitude(), 2.0f, 0.02f) << mode;
        // Released level with the pivot, the pendulum passes its lowest point after about 0.84 s
        // and is still low at 1 s. This shows that it really swings and isn't merely held at the
        // right distance.
        EXPECT_LT(swinging->pos().y, -1.5f) << mode;
        EXPECT_EQ(pivot->pos().y, 0.0f) << mode;
    }
}

// Speeds are limited for each of the four integrations of a step. Only much too high speeds are logged.
TEST(Solver, SpeedIsLimited) {
    engine::SetLogPrinted(false);
    SolverWorld world;
    world.settings.gravity = {};
    world.ApplySettings();
    const float most = world.settings.maxLinearVelocityDisplacement_perIntegrationIteration;
    const auto node = world.AddNode({}, 1.0f);
    // The node at three times the limit and the body at 1.5 times are both clamped without a
    // message. Only the body at three times the limit, in the second step, is logged.
    node->solverNode().vel = {3.0f * most, 0.0f};
    world.AddBody(Body({}, 1.0f));
    world.AddBody(Body({}, 1.0f));
    world.bodyStates[0].motion.linVel = {0.0f, 1.5f * most};
    // Drops earlier messages, so that the check below sees only those of the step.
    engine::TakeLog();
    world.Step();
    EXPECT_FLOAT_EQ(node->pos().x, 4.0f * most);
    EXPECT_FLOAT_EQ(world.bodyStates[0].motion.com.y, 4.0f * most);
    EXPECT_TRUE(engine::TakeLog().empty());

    world.bodyStates[1].motion.linVel = {3.0f * most, 0.0f};
    world.bodyStates[1].motion.angVel =
        -3.0f * world.settings.maxAngularVelocity_radPerSec_perIntegrationIteration;
    world.Step();
    const auto log = engine::TakeLog();
    // One message for each kind of speed: the first integration clamps it, so the other three find
    // nothing to report. The node and the first body already move at the limit and add none.
    ASSERT_EQ(log.size(), 2u);
    EXPECT_EQ(log[0].text, "Linear velocity very high; clamping");
    EXPECT_EQ(log[1].text, "Angular velocity very high; clamping");
    EXPECT_FLOAT_EQ(world.bodyStates[1].motion.angVel,
                    -world.settings.maxAngularVelocity_radPerSec_perIntegrationIteration);
}

TEST(Solver, KinematicNodeTravelsByItself) {
    SolverWorld world;
    // The node moves by 4 * 0.25 = 1 in a step. The mass of 2 is kept while it is kinematic and
    // counts again once it becomes dynamic.
    const auto node = Kelo::Physics::NodeHandle::Create(KeloPhysics::MotionType::Kinematic, 2.0f,
                                                        {1.0f, 1.0f}, {0.25f, 0.0f});
    world.AddNodeRecord(node);
    world.Step();
    EXPECT_EQ(node->pos(), Kelo::Math::Vec2(2.0f, 1.0f));
    node->SetKinematic(false);
    EXPECT_EQ(node->mass(), 2.0f);
}

// Each of the four integrations makes the piston longer by 0.01, and by 0.001 more each time. It also halves
// the strength of the pin.
TEST(Solver, PistonChangesLengthAndPinsWeaken) {
    SolverWorld world;
    world.settings.gravity = {};
    const auto node = world.AddNode({2.0f, 0.0f}, 1.0f);
    const auto edge = world.AddEdge(world.AddNode({}, 0.0f), node, OfStrength(100.0f));
    // The speed grows before it is applied, so the four integrations add 0.011, 0.012, 0.013 and
    // 0.014, together 0.05.
    world.hydraulicsInSolver.pistons = {{edge->worldIdx, 0.01f, 0.001f}};
    world.hydraulicsInSolver.weakenedPins = {edge->worldIdx};
    world.hydraulicsInSolver.pinStrengthRatio = 0.5f;
    world.Step();
    EXPECT_FLOAT_EQ(edge->length(), 2.0f + 0.04f + 0.01f);
    const float deltaTime = world.settings.deltaTimeForVelocityEdge;
    // Velocities are distances per integration, so a force becomes an impulse by multiplying with
    // the time squared. Halving four times leaves 1/16.
    EXPECT_FLOAT_EQ(edge->solverEdge().maxImpulsePerIntegration, 100.0f * deltaTime * deltaTime / 16.0f);

    // A piston with zeros keeps the length reached so far. The node needs some more steps to
    // settle there.
    world.hydraulicsInSolver.pistons = {{edge->worldIdx, 0.0f, 0.0f}};
    for (int i = 0; i < 30; i++) world.Step();
    EXPECT_EQ(edge->solverEdge().lengthVelocity, 0.0f);
    EXPECT_NEAR(node->pos().x, 2.05f, 0.001f);
}

}  // namespace
