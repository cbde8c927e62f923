#include "physics/collision/Collide.h"

#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "physics/bodies/EdgeHandle.h"
#include "physics/bodies/NodeHandle.h"
#include "physics/math/GlDrawer.h"
#include "physics/math/shapes/Circle.h"
#include "physics/math/shapes/Segment.h"
#include "tests/physics/collision/CollisionWorld.h"

using namespace KeloPhysics;
using Kelo::Physics::EdgePtr;
using Kelo::Physics::ShapeHandle;

namespace {

PolygonShape Box(float width, float height) {
    PolygonShape shape = PolygonShape::FromRect({0, 0}, {width, height});
    shape.radius = 0;
    return shape;
}

}  // namespace

TEST(Collide, ABoxRestsOnBothEndsOfItsSide) {
    CollisionWorld world;
    PolygonShape ground = Box(20, 2), shape = Box(2, 2);
    ground.friction = 0.25f;
    shape.friction = 1;
    ground.bounciness = shape.bounciness = 1;  // has no effect
    world.AddBody(ground, {0, -1});
    CollisionWorld::Body& box = world.AddBody(shape, {0.3f, 1.2f}, 2, 3);
    for (int i = 0; i < 120; ++i) world.Step();
    EXPECT_NEAR(box.motion().com.y, 1, 0.03f);
    EXPECT_NEAR(box.motion().angle, 0, 0.01f);

    ASSERT_EQ(world.contacts.collisionInfos.Count(), 2);
    const CollisionInfo& first = world.contacts.collisionInfos[0];
    const CollisionInfo& second = world.contacts.collisionInfos[1];
    EXPECT_TRUE(first.hasSecondPoint);
    EXPECT_FALSE(second.hasSecondPoint);
    EXPECT_NEAR(std::fabs(first.contactPoint0.x - second.contactPoint0.x), 2, 0.05f);
    EXPECT_NEAR(first.normal.y, 1, 1e-3f);  // from the ground, which has the lower index, to the box
    // The square root of the product of both frictions, 0.25 and 1.
    EXPECT_EQ(first.friction, 0.5f);
    Viewers::GlDrawer::Clear();
    first.DrawNormalAndDistance(true, true);
    const auto& lines = Viewers::GlDrawer::Lines();
    ASSERT_EQ(lines.size(), 2u);
    EXPECT_EQ(lines[0].to, engine::Vector3(first.contactPoint1));
    EXPECT_EQ((lines[1].from + lines[1].to) * 0.5f, lines[0].to);
    EXPECT_NEAR(std::fabs(lines[1].from.x - lines[1].to.x), 1, 1e-3f);
    const auto remembered = world.cache.caches[0];
    world.Step();
    EXPECT_EQ(world.cache.caches[0].feature0, remembered.feature0);
    EXPECT_EQ(world.cache.caches[0].feature1, remembered.feature1);
}

// The block should slide when the slope is steeper than its friction of 0.5, at 27 degrees. The solver's
// friction is a little weaker, so it already does at 25.
TEST(Collide, FrictionHoldsABlockOnAGentleSlope) {
    for (const float degrees : {15.0f, 25.0f}) {
        CollisionWorld world;
        const Transform2 slope({}, degrees);
        PolygonShape ground = Box(60, 2), shape = Box(1, 1);
        ground.friction = shape.friction = 0.5f;
        world.AddBody(ground, {}, 0, degrees);
        CollisionWorld::Body& block = world.AddBody(shape, slope * Vec2(0, 1.5f), 1, degrees);
        for (int i = 0; i < 60; ++i) world.Step();
        const Vec2 start = block.motion().com;
        for (int i = 0; i < 60; ++i) world.Step();
        const float way = Distance(start, block.motion().com);
        if (degrees == 15) {
            EXPECT_LT(way, 0.03f);
        } else {
            EXPECT_GT(way, 1);
        }
    }
}

// Between two full searches, contacts only follow their bodies in a straight line. For small movements that
// has to be close to a full search.
TEST(Collide, LinearValuesFollowAContactAsFarAsItMoves) {
    CollisionWorld world;
    world.AddBody(Box(20, 2), {0, -1});
    world.AddBody(Box(2, 2), {0, 1}, 1);
    world.AddRoad({0.2f, 2.12f}, {3, 2.12f}, 1, 0);
    world.FindContacts();
    ASSERT_EQ(world.contacts.collisionInfos.Count(), 2);
    FastList<Kelo::Physics::Solver::Motion>& motions = world.solverMotionsAL;
    motions[1].com += {0.01f, 0.03f};
    motions[1].angle = 0.004f;
    motions[1].linVel = {0, -0.05f};
    world.solverNodesAL[0].pos += {0, 0.01f};
    world.segmentMotionRefs[0].ConvertNodesToMotion_InSolver_ComOnly(world.solverNodesAL.Data(), motions[2]);
    for (CollisionInfo followed : world.contacts.collisionInfos) {
        CollisionInfo anew = followed;
        followed.RecalculateDistanceRB(motions.Data());
        world.collide.RecalculateFull_KeptForReference(anew, world.solverNodesAL.Data(), motions.Data(),
                                                       world.settings);
        EXPECT_GT(std::fabs(anew.distance), 0.01f);
        EXPECT_NEAR(anew.distance, followed.distance, 1e-3f);
        EXPECT_NEAR(anew.DistanceAt(motions[anew.motionIdx0], motions[anew.motionIdx1]), anew.distance,
                    1e-5f);
    }
}

// For each pair of kinds there is one function, which takes them in this order. Other pairs are swapped
// (`isReversed`). The second shape is 2 metres above the first.
TEST(Collide, RoutinesGetPolygonsThenSegmentsThenCircles) {
    PolygonShape polygon = Box(2, 2);
    Segment segment(2, 0.5f);
    Circle circle(0.5f);
    const struct {
        Shape *a, *b;
        EntityTypes entityTypes;  // Invalid: shapes of these kinds pass through each other
        bool isReversed;
        float distance;
    } cases[] = {
        {&polygon, &polygon, EntityTypes::BodyBody, false, 0},
        {&polygon, &segment, EntityTypes::BodyEdge, false, 0.5f},
        {&segment, &polygon, EntityTypes::BodyEdge, true, 0.5f},
        {&circle, &polygon, EntityTypes::BodyNode, true, 0.5f},
        {&circle, &segment, EntityTypes::EdgeNode, true, 1},
        {&segment, &segment, EntityTypes::EdgeEdge, false, 1},
        {&circle, &circle, EntityTypes::Invalid, false, 0},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(int(c.entityTypes) * 2 + c.isReversed);
        Collide collide;
        collide.collisionTolerance = 5;
        for (Shape* shape : {c.a, c.b}) {
            ShapeHandle handle;
            handle.shape = shape;
            handle.motionIdx = int16_t(collide.shapeHandles.Count());
            handle.t2.position = {0, 2.0f * float(handle.motionIdx)};
            collide.AddShapeHandle(handle);
        }
        const Kelo::Physics::Solver::Motion motions[2];
        FastList<int32_t> pairs;
        // The pair of the shapes 1 and 0, as the broad phase writes it.
        pairs.Add(1 << 16);
        FastList<Kelo::Physics::CollisionCache> caches;
        caches.SetSize(1);
        WorldCollisionOutput output;
        Kelo::Physics::SolverSettings settings;
        settings.frameDeltaTime = 1.0f / 60;
        settings.CacheValuesForFrame(1);
        collide.DetectCollisions({collide.shapeHandles.Data(), &pairs, &caches, nullptr, motions}, output,
                                 settings);

        const bool meets = c.entityTypes != EntityTypes::Invalid;
        ASSERT_EQ(output.collisionInfos.Count() > 0, meets);
        if (!meets) {
            EXPECT_EQ(caches[0], Kelo::Physics::CollisionCache());
            continue;
        }
        const CollisionInfo& info = output.collisionInfos[0];
        EXPECT_EQ(info.entityTypes, c.entityTypes);
        EXPECT_EQ(info.isReversed, c.isReversed);
        EXPECT_EQ(info.shapeHandleIdx0, c.isReversed);
        EXPECT_EQ(info.normal, Vec2(0, c.isReversed ? -1 : 1));
        EXPECT_FLOAT_EQ(info.distance, c.distance);
        EXPECT_EQ(info.virtualMass, 0);  // nothing here can move
    }
}

// Removing a shape either leaves an empty place in the list or moves the last shape there. Contacts of moved
// shapes are no longer valid.
TEST(Collide, KeepsOrMovesShapesWhenOneLeaves) {
    CollisionWorld world;
    for (int i = 0; i < 3; ++i) world.AddBody(Box(1, 1), {3.0f * float(i), 0}, 1);
    Collide& collide = world.collide;
    collide.RemoveShapeHandle(0);
    EXPECT_EQ(collide.shapeHandles.Count(), 3);
    EXPECT_EQ(collide.shapeHandles[0].layer, Layer::CollideNothing);
    EXPECT_TRUE(collide.invalidateShapeIndices.empty());

    collide.onlyDisableShapesInsteadOfRemovingThem = false;
    collide.RemoveShapeHandle(0);
    EXPECT_EQ(collide.shapeHandles.Count(), 2);
    EXPECT_EQ(world.bodies[2]->shapeHandleIndex, 0);
    EXPECT_EQ(collide.invalidateShapeIndices, (std::unordered_set<int16_t>{0, 2}));
    collide.invalidateShapeIndices.clear();
    collide.RemoveShapeHandle(1);
    EXPECT_EQ(collide.invalidateShapeIndices, std::unordered_set<int16_t>{1});
}

TEST(Collide, RefusesMoreShapesThanItsIndicesReach) {
    engine::SetLogPrinted(false);
    Collide collide;
    for (int i = 0; i < 32768; ++i) ASSERT_EQ(collide.AddShapeHandle({}), i);
    engine::TakeLog();
    for (int i = 0; i < 2; ++i) EXPECT_FALSE(collide.AddShapeHandle({}).isValid());
    EXPECT_EQ(engine::TakeLog().size(), 1u);
}

// A damaged level can have two wheels at the same place. There is no direction in which to push them apart,
// so they stay together.
TEST(Collide, TwoWheelsOnOneSpotStayThere) {
    CollisionWorld world;
    CollisionWorld::Body* wheels[2];
    for (auto*& wheel : wheels) wheel = &world.AddBody(PolygonShape::FromCircle({0, 0}, 0.2f), {3, 4}, 1);
    for (int step = 0; step < 30; ++step) world.Step();
    EXPECT_GT(world.contacts.collisionInfos.Count(), 0);
    EXPECT_LT(wheels[0]->motion().com.y, 4);
    EXPECT_EQ(wheels[0]->motion().com, wheels[1]->motion().com);
}

// At 95 metres a second a wheel moves 1.6 metres in one step, several times the thickness of the road. It
// must still hit the road if the option for fast collisions is on.
TEST(Collide, FastWheelsDoNotPassThroughRoads) {
    for (const bool looksWithinTheStep : {false, true}) {
        int passed = 0;
        for (int i = 0; i < 20; ++i) {
            CollisionWorld world;
            world.settings.enableFastCollisions = looksWithinTheStep;
            const EdgePtr road = world.AddRoad({-4, 0}, {4, 0}, i % 2 ? 0.0f : 500.0f, 0);
            CollisionWorld::Body& wheel = world.AddBody(PolygonShape::FromCircle({0, 0}, 0.2f),
                                                        {0.1f * float(i), 10 + 0.1f * float(i)}, 1);
            wheel.handle().recollisionType = RecollisionType::Full_Rigidbody;
            wheel.SetVelocity({0, -95});
            for (int step = 0; step < 30; ++step) world.Step();
            const Vec2 end = road->node0->pos();
            passed += Cross(road->node1->pos() - end, wheel.motion().com - end) < 0;
        }
        if (looksWithinTheStep) {
            EXPECT_EQ(passed, 0);
        } else {
            // without the option, some wheels do pass through, so the test is hard enough
            EXPECT_GT(passed, 0);
        }
    }
}
