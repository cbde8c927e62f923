#include "physics/solver/ContactSolver.h"

#include <gtest/gtest.h>

#include <vector>

#include "physics/collision/CollisionInfo.h"
#include "tests/physics/solver/SolverWorld.h"

namespace {

using Kelo::Math::Vec2;
using Kelo::Physics::SolverSettings;
using Kelo::Physics::Solver::ContactSolverInput;
using Kelo::Physics::Solver::Motion;
using Kelo::Physics::Solver::SegmentMotionRef;
using Kelo::Physics::Solver::SolverNode;
using KeloPhysics::CollisionInfo;
using KeloPhysics::EntityTypes;
namespace ContactSolver = Kelo::Physics::Solver::ContactSolver;

// Contacts between a body of mass 2 that comes from above (motion 1) and what is below it (motion 0).
struct Contacts {
    SolverSettings settings;
    std::vector<Motion> motions{2};
    std::vector<SolverNode> nodes;
    std::vector<SegmentMotionRef> segments;
    std::vector<CollisionInfo> infos;

    Contacts() {
        settings.frameDeltaTime = 1.0f / 60.0f;
        settings.CacheValuesForFrame(1.0f);
        motions[1].com = {0.0f, 1.0f};
        motions[1].invMass = 0.5f;
        motions[1].invInertia = 0.75f;
    }

    CollisionInfo& Add(float x, float distance) {
        CollisionInfo& info = infos.emplace_back();
        info.contactSolverSettings = &settings.bodyContact;
        info.entityTypes = EntityTypes::BodyBody;
        info.motionIdx0 = 0;
        info.motionIdx1 = 1;
        info.normal = Vec2::up;
        info.contactPoint0 = info.contactPoint1 = {x, 0.0f};
        info.distance = info.minDistanceInFrame = distance;
        info.maxContactPointDistance_experiment = 1.0f;
        info.pointCache().Reset();
        info.CacheValues(motions[0], motions[1]);
        return info;
    }

    ContactSolverInput Input() { return {infos, motions, nodes, segments}; }
    void Solve() { ContactSolver::SolveContacts(Input(), false); }
};

// One pass of the solver corrects 80% of what is wrong.
TEST(ContactSolver, StopsOnlyWhatWouldTouchAndUndoesOnlyWhatIsTooDeep) {
    struct Case {
        float distance;
        // how deep the bodies may stay in each other
        float reference;
        // closing speed for each integration
        float approach;
        float impulse;  // as a multiple of the virtual mass
    };
    for (const Case& c : {Case{0.3f, 0.0f, 0.2f, 0.0f}, Case{0.3f, 0.0f, 0.4f, 0.11f * 0.8f},
                          Case{0.0f, 0.0f, 0.1f, 0.1f * 0.8f}, Case{-0.5f, -0.1f, 0.0f, 0.2f * 0.8f},
                          Case{-0.2f, -0.1f, 0.0f, 0.1f * 0.8f}, Case{-0.1f, -0.1f, -0.1f, 0.0f}}) {
        Contacts contacts;
        contacts.motions[1].linVel = {0.0f, -c.approach};
        CollisionInfo& info = contacts.Add(0.0f, c.distance);
        info.pointCache().referencePenetrationDistance = c.reference;
        contacts.Solve();
        EXPECT_NEAR(info.sumFullImpulses_InFrame, info.virtualMass * c.impulse, 1e-6f) << c.distance;
        EXPECT_NEAR(contacts.motions[1].linVel.y, c.impulse - c.approach, 1e-6f) << c.distance;
    }
}

// Bodies that start inside each other aren't pushed apart, which would make them jump.
TEST(ContactSolver, AcceptsTheDepthOfTheFirstTouchWhileItLasts) {
    Contacts contacts;
    CollisionInfo& info = contacts.Add(0.0f, -0.3f);
    contacts.Solve();
    EXPECT_EQ(info.sumFullImpulses_InFrame, 0.0f);
    EXPECT_EQ(info.referencePenetrationDistance, -0.3f);
    // Once the bodies are too far apart for a contact, the depth is forgotten.
    info.minDistanceInFrame = 2.0f;
    contacts.motions[1].linVel = {0.0f, -5.0f};
    contacts.Solve();
    EXPECT_EQ(info.sumFullImpulses_InFrame, 0.0f);
    EXPECT_FALSE(info.pointCache().depthInitialized());
}

TEST(ContactSolver, FrictionIsBoundByTheNormalImpulse) {
    Contacts contacts;
    CollisionInfo& info = contacts.Add(0.0f, 0.0f);
    info.doFriction = true;
    info.friction = 0.5f;
    for (int i = 0; i < 4; i++) {
        contacts.motions[1].linVel = {3.0f, -0.1f};
        contacts.Solve();
    }
    // In each pass, the friction is limited by the normal impulses of the earlier passes only, here three.
    const float normalImpulse = 3.0f * info.virtualMass * 0.1f * 0.8f;
    EXPECT_NEAR(info.sumFrictionImpulses_InFrame, 0.5f * normalImpulse, 1e-5f);
}

TEST(ContactSolver, EdgesAndNodesTakeTheirShare) {
    for (EntityTypes types : {EntityTypes::BodyEdge, EntityTypes::BodyNode}) {
        Contacts contacts;
        // Here the body is the first shape. It pushes down on a piece of the bridge with nodes at x = -1 and
        // 3, so the near node gets three quarters of the impulse.
        contacts.nodes.resize(2);
        contacts.nodes[0].pos = {-1.0f, 0.0f};
        contacts.nodes[1].pos = {3.0f, 0.0f};
        contacts.nodes[0].invMass = contacts.nodes[1].invMass = 1.0f;
        Motion& body = contacts.motions[1];
        body.linVel = {0.0f, -0.4f};
        CollisionInfo& info = contacts.Add(0.0f, 0.0f);
        info.entityTypes = types;
        info.normal = Vec2::down;
        info.motionIdx0 = 1;
        info.motionIdx1 = 0;
        if (types == EntityTypes::BodyEdge) {
            SegmentMotionRef& segment = contacts.segments.emplace_back();
            segment.worldIdx0 = 0;
            segment.worldIdx1 = 1;
            contacts.motions[0].segment = 0;
            Kelo::Physics::Solver::SolverEdge edge;
            edge.length = 4.0f;
            segment.ComputeEdge_ComT_Mass_Inertia(edge, contacts.nodes[0], contacts.nodes[1],
                                                  contacts.motions[0]);
            segment.CacheLevers({4.0f, 0.0f});
            segment.ConvertNodesToMotion_InSolver_ComOnly(contacts.nodes.data(), contacts.motions[0]);
            info.CacheValues(body, contacts.motions[0]);
        } else {
            info.CacheValues(body, Motion::ComputeFromNode(contacts.nodes[0], 1.0f));
        }
        for (int i = 0; i < 20; i++) contacts.Solve();

        const float vel0 = contacts.nodes[0].vel.y;
        const float vel1 = contacts.nodes[1].vel.y;
        EXPECT_NEAR(vel0 + vel1 + 2.0f * body.linVel.y, -0.8f, 1e-5f);
        if (types == EntityTypes::BodyEdge) {
            EXPECT_NEAR(0.75f * vel0 + 0.25f * vel1, body.linVel.y, 1e-5f);
            EXPECT_NEAR(vel0, 3.0f * vel1, 1e-5f);
        } else {
            EXPECT_EQ(vel1, 0.0f);
        }
    }
}

// Two points of contact can be solved one after the other or both at once. Either way stops a box that lands
// flat without turning it, and also one that is turning.
TEST(ContactSolver, BoxLandsOnTwoPoints) {
    for (bool isBlock : {false, true}) {
        for (float spin : {0.0f, 0.1f}) {
            Contacts contacts;
            contacts.settings.bodyContact.useTwoPointSolver = isBlock;
            contacts.settings.bodyContact.useCentralFriction = true;
            contacts.motions[1].linVel = {0.0f, -0.1f};
            contacts.motions[1].angVel = spin;
            contacts.infos.reserve(2);
            contacts.Add(-1.0f, 0.0f).hasSecondPoint = true;
            contacts.Add(1.0f, 0.0f);
            for (int i = 0; i < (isBlock ? 1 : 60); i++) contacts.Solve();
            const Motion& box = contacts.motions[1];
            EXPECT_NEAR(box.linVel.y, 0.0f, 1e-4f) << isBlock << spin;
            EXPECT_NEAR(box.angVel, 0.0f, 1e-4f) << isBlock << spin;
        }
    }
}

// The list is full to the last contact, so the address sanitizer notices reading past its end.
TEST(ContactSolver, ReadsNothingPastTheLastContact) {
    Contacts contacts;
    contacts.settings.bodyContact.useTwoPointSolver = true;
    contacts.infos.reserve(32);
    for (int pair = 0; pair < 16; pair++) {
        contacts.Add(-1.0f, 0.0f).hasSecondPoint = true;
        contacts.Add(1.0f, 0.0f).doFriction = true;
    }
    ASSERT_EQ(contacts.infos.capacity(), 32u);
    contacts.motions[1].linVel = {0.0f, -0.1f};
    ContactSolver::SolveContacts(contacts.Input(), true);
    EXPECT_NEAR(contacts.motions[1].linVel.y, 0.0f, 1e-4f);
}

TEST(ContactSolver, WarmStartAndProjection) {
    Contacts contacts;
    contacts.settings.bodyContact.useContactWarmstarting = true;
    contacts.Add(0.0f, -0.1f);
    contacts.Add(0.0f, 2.0f);  // too far away, so it is ignored and loses its impulse
    for (CollisionInfo& info : contacts.infos) info.velImpulse_SinceIntegration = 0.4f;
    ContactSolver::MaybeWarmStartContacts(contacts.Input(), 0, contacts.settings, false);
    EXPECT_FLOAT_EQ(contacts.motions[1].linVel.y, 0.2f);
    EXPECT_FLOAT_EQ(contacts.infos[0].sumFullImpulses_InFrame, 0.4f);
    EXPECT_EQ(contacts.infos[1].velImpulse_SinceIntegration, 0.0f);

    ContactSolver::SolveContacts_PostProjection(contacts.Input(), true);
    EXPECT_FLOAT_EQ(contacts.motions[1].com.y, 1.1f);
    EXPECT_FLOAT_EQ(contacts.motions[1].linVel.y, 0.2f);
}

}  // namespace
