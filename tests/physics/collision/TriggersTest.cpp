/*
 * Checks areas that act on what is inside them: box triggers that call back for nodes and bodies,
 * a component that breaks edges, and two uses of box triggers, water that slows things and an area
 * that decides whether vehicles are visible. Each test builds a small scene, takes steps, in which
 * the triggers do their work, and then looks at the world or at `reported`. That list is shared,
 * so the tests that use it clear it first.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

#include "engine/content/FieldValues.h"
#include "engine/core/Time.h"
#include "engine/scene/Scene.h"
#include "physics/bodies/EdgeHandle.h"
#include "physics/bodies/NodeHandle.h"
#include "physics/collision/FastAabbTrigger.h"
#include "physics/glue/BridgeUnderWater.h"
#include "physics/glue/RigidbodiesVisibleAboveWaterBed.h"
#include "physics/glue/TriggerComponent.h"
#include "physics/glue/TriggerManager.h"
#include "physics/glue/listeners/ListenerBase.h"
#include "physics/joints/Vehicle.h"
#include "physics/world/IEdgeBreakListener.h"
#include "tests/physics/world/WorldScene.h"

using engine::SceneObject;
using Kelo::Math::Bounds2;
using Kelo::Math::Vec2;
using Kelo::Physics::EdgeHandle;
using Kelo::Physics::FastAabbTrigger;
using Kelo::Physics::NodeHandle;
using Kelo::Physics::Gameplay::TriggerComponent;
using Kelo::Physics::Gameplay::TriggerManager;
using Kelo::Physics::Scene::BridgeUnderWater;
using Kelo::Physics::Scene::RigidbodiesVisibleAboveWaterBed;
using KeloPhysics::Edge;
using KeloPhysics::Layer;
using KeloPhysics::Node;
using KeloPhysics::Rigidbody;

namespace {

// What the triggers have reported, nodes or bodies.
std::vector<const void*> reported;

// Bounds are a centre and a size, so {{0, 2}, {4, 8}} covers x from -2 to 2 and y from -2 to 6.
// The world keeps the trigger alive, so callers may drop the returned pointer.
std::shared_ptr<FastAabbTrigger> AddBoxTrigger(WorldScene& scene, Bounds2 bounds) {
    const auto trigger = std::make_shared<FastAabbTrigger>(bounds);
    trigger->nodeOverlapCallback = [](NodeHandle& node) { reported.push_back(&node); };
    trigger->bodyOverlapCallback = [](Rigidbody& body) { reported.push_back(&body); };
    EXPECT_TRUE(scene.world.AddFastTrigger(trigger));
    return trigger;
}

class BreakWitness : public Kelo::Physics::Scene::ListenerBase, public Kelo::Physics::IEdgeBreakListener {
    FIELDS(BreakWitness)
    bool answer = true;
    // Refused breaks count too, so an edge that is kept is counted again whenever a trigger tries
    // it.
    int count = 0;
    bool OnEdgeBroken(EdgeHandle&) override {
        count++;
        return answer;
    }
};

// The shape is a square around the object with sides of twice `halfSize`, given relative to the
// object so that it moves along.
TriggerComponent& AddAreaTrigger(Vec2 position, float halfSize) {
    SceneObject& object = SceneObject::Make("Trigger");
    object.transform.SetPosition({position.x, position.y});
    WorldScene::AddCollider(
        object, {{-halfSize, -halfSize}, {-halfSize, halfSize}, {halfSize, halfSize}, {halfSize, -halfSize}},
        Layer::CollideEverything);
    return object.Add<TriggerComponent>();
}

}  // namespace

FIELDS_OF(BreakWitness)

TEST(FastAabbTrigger, HearsOfEachShapeOfNodesAndBodiesInIt) {
    WorldScene scene;
    scene.world.settings.gravity = {};
    Node& inside = scene.AddNode({0.0f, 0.0f}, 1.0f, 0.1f);
    Node& outside = scene.AddNode({9.0f, 0.0f}, 1.0f, 0.1f);
    auto road = std::make_shared<KeloPhysics::EdgeMaterial>();
    road->strength = 1e9f;
    road->enableCollision = true;
    // This edge crosses the area and has collision switched on, yet it isn't expected in the
    // report, which covers nodes and bodies.
    scene.AddEdge(inside, outside, road);
    Rigidbody& body = scene.AddBox({1.0f, 3.0f}, {1.0f, 1.0f}, 1.0f);
    WorldScene::AddCollider(body.Object(), {{-0.5f, 1.0f}, {0.5f, 1.0f}, {0.0f, 2.0f}}, Layer::Vehicle);
    const auto trigger = AddBoxTrigger(scene, {{0.0f, 2.0f}, {4.0f, 8.0f}});
    AddBoxTrigger(scene, {{0.0f, 100.0f}, {4.0f, 4.0f}});
    AddBoxTrigger(scene, {{0.0f, 100.0f}, {2.0f, 2.0f}});
    scene.Step();
    // Reports from the step in which everything was new are dropped, so that a single step is
    // compared.
    reported.clear();
    scene.Step();
    std::sort(reported.begin(), reported.end());
    // The body has two shapes in the trigger's area, so it is reported twice.
    std::vector<const void*> expected{inside.handle.get(), &body, &body};
    std::sort(expected.begin(), expected.end());
    EXPECT_EQ(reported, expected);

    scene.world.Clear();
    EXPECT_TRUE(scene.world.fastTriggers.empty());
    EXPECT_FALSE(trigger->isAddedToWorld());
    reported.clear();
    scene.Step();
    EXPECT_TRUE(reported.empty());
}

// The trigger is removed by its own callback, while it still has two nodes to report.
TEST(FastAabbTrigger, HearsNothingMoreOnceItLeftFromItsOwnReport) {
    // Static, so that the callback can reach it without a capture.
    static KeloPhysics::World* world;
    WorldScene scene;
    world = &scene.world;
    for (float x : {0.0f, 1.0f, 2.0f}) scene.AddNode({x, 0.0f}, 1.0f, 0.1f);
    reported.clear();
    AddBoxTrigger(scene, {{0.0f, 0.0f}, {8.0f, 8.0f}})->nodeOverlapCallback = [](NodeHandle& node) {
        reported.push_back(&node);
        world->RemoveFastTrigger(*world->fastTriggers.front());
    };
    scene.Step(3);
    EXPECT_EQ(reported.size(), 1u);
}

TEST(TriggerComponent, BreaksTheBridgeInItsArea) {
    WorldScene scene;
    scene.world.settings.gravity = {};
    Node& middle = scene.AddNode({0.0f, 0.0f}, 0.0f);
    Edge& hit = scene.AddEdge(middle, scene.AddNode({4.0f, 0.0f}, 0.0f));
    Edge& missed = scene.AddEdge(middle, scene.AddNode({0.0f, 4.0f}, 0.0f));
    // At its later place the trigger covers x from 1.5 to 2.5 and y from -0.5 to 0.5. This edge
    // passes through it, at (1.6, 0.4) for example, so only its strength saves it. `missed` stays
    // at x = 0, outside.
    Edge& unbreakable = scene.AddEdge(middle, scene.AddNode({4.0f, 1.0f}, 0.0f), INFINITY);
    hit.userData = &scene.root;
    BreakWitness& witness = scene.root.Add<BreakWitness>();
    witness.answer = false;
    scene.Step();
    TriggerComponent& trigger = AddAreaTrigger({9.0f, 0.0f}, 0.5f);
    scene.Step();
    EXPECT_EQ(witness.count, 0);
    EXPECT_EQ(scene.world.maxMomentaryStressNormalized, 0.0f);

    // The trigger moves with its object. A listener that refuses keeps the edge from breaking, but the edge's
    // stress counts.
    trigger.GetTransform().SetPosition({2.0f, 0.0f});
    trigger.FixedUpdate();
    scene.Step();
    EXPECT_EQ(witness.count, 1);
    EXPECT_EQ(scene.world.maxMomentaryStressNormalized, 1.0f);
    EXPECT_TRUE(hit.isAddedToWorld());

    witness.answer = true;
    // A Ref turns false when its object is gone, while `hit` must not be used after that.
    const engine::Ref<Edge> broken = &hit;
    scene.Step();
    scene.EndFrame();
    EXPECT_FALSE(broken);
    EXPECT_TRUE(missed.isAddedToWorld());
    EXPECT_TRUE(unbreakable.isAddedToWorld());
    // The manager is a shared instance, so a trigger has to leave its list when it is disabled.
    trigger.SetEnabled(false);
    EXPECT_TRUE(TriggerManager::instance().triggers.empty());
}

// A trigger tests 100 edges in each step and goes on with the next ones, so 250 edges take three steps.
TEST(TriggerManager, TestsAHundredEdgesInAStep) {
    WorldScene scene;
    scene.world.settings.gravity = {};
    Node& a = scene.AddNode({-1.0f, 0.0f}, 0.0f);
    Node& b = scene.AddNode({1.0f, 0.0f}, 0.0f);
    for (int i = 0; i < 250; i++) scene.AddEdge(a, b);
    scene.Step();
    BreakWitness& witness = scene.root.Add<BreakWitness>();
    // Because each break is refused, all 250 edges stay and the second round can start with the
    // same ones.
    witness.answer = false;
    AddAreaTrigger({0.0f, 0.0f}, 0.3f);
    // The third step tests the 50 edges that are left and stops at the end of the round, which
    // makes 250. The fourth starts over with 100.
    for (int expected : {100, 200, 250, 350}) {
        scene.Step();
        EXPECT_EQ(witness.count, expected);
    }
}

TEST(BridgeUnderWater, SlowsWhatIsInTheWaterInThisStep) {
    WorldScene scene;
    scene.world.settings.gravity = {};
    Node& wet = scene.AddNode({0.0f, 0.0f}, 1.0f, 0.1f);
    Node& dry = scene.AddNode({9.0f, 0.0f}, 1.0f, 0.1f);
    Rigidbody& body = scene.AddBox({3.0f, 0.0f}, {1.0f, 1.0f}, 1.0f);
    // Covers x from -4.5 to 4.5, which leaves `dry` at 9 outside.
    const auto water = std::make_shared<FastAabbTrigger>(Bounds2({0.0f, 0.0f}, {9.0f, 2.0f}));
    water->nodeOverlapCallback = BridgeUnderWater::Add;
    water->bodyOverlapCallback = BridgeUnderWater::Add;
    scene.world.AddFastTrigger(water);
    scene.Step();
    // Speeds are set after the first step, so that one step of slowing lies between them and the
    // checks.
    wet.handle->solverNode().vel = dry.handle->solverNode().vel = {0.0f, 0.01f};
    body.SetLinearVelocity({0.0f, 1.0f});
    body.SetAngularVelocityDeg(10.0f);
    scene.Step();
    // The factor for a step is a power of the step's length, so the steps of one second multiply
    // to 0.03 or 0.001 however long each of them is.
    const float step = engine::Time::FixedStep;
    // In water a node keeps 3% of its speed after a second, and a body 0.1%.
    EXPECT_NEAR(wet.handle->solverNode().vel.y, 0.01f * std::pow(0.03f, step), 1e-6f);
    EXPECT_EQ(dry.handle->solverNode().vel.y, 0.01f);
    EXPECT_NEAR(body.linearVelocity().y, std::pow(0.001f, step), 1e-4f);
    EXPECT_NEAR(body.angularVelocityDeg(), 10.0f * std::pow(0.001f, step), 1e-3f);
}

// Under water vehicles are hidden. The area reports each body that is still above the water's bed.
TEST(RigidbodiesVisibleAboveWaterBed, AVehicleVanishesWithItsLastBody) {
    WorldScene scene;
    scene.world.settings.gravity = {};
    SceneObject& object = SceneObject::Make("Vehicle");
    Rigidbody* bodies[2];
    for (int i : {0, 1}) {
        bodies[i] = &scene.AddBox({3.0f * i, 1.0f}, {1.0f, 1.0f}, 1.0f, Layer::Vehicle);
        bodies[i]->Object().SetParent(&object);
    }
    const auto& vehicle = object.Add<KeloPhysics::Vehicle>();
    scene.Step(2);
    EXPECT_TRUE(vehicle.isVisible);  // without an area, all vehicles are visible

    // Reaches from y = 0 to 100. The bodies start at 1, inside it, and end at -5, below it.
    const auto area = std::make_shared<FastAabbTrigger>(Bounds2({0.0f, 50.0f}, {100.0f, 100.0f}));
    area->layer = Layer::VisibilityArea_Trigger;
    area->bodyOverlapCallback = RigidbodiesVisibleAboveWaterBed::Add;
    scene.world.AddFastTrigger(area);
    // In the second round the first body is already below, and the vehicle must still be visible
    // because of the other one.
    for (int i : {0, 1}) {
        scene.Step();
        EXPECT_TRUE(vehicle.isVisible);
        bodies[i]->motion().com.y = -5.0f;
        scene.Step();  // the body's shape only follows at the end of this step
    }
    scene.Step();
    EXPECT_FALSE(vehicle.isVisible);
    // A hidden vehicle doesn't collide either: this shape was made with Layer::Vehicle and has
    // lost it.
    EXPECT_EQ(bodies[0]->_shapeHandleIndices[0].Get().layer, Layer::CollideNothing);
}
