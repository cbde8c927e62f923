/*
 * Drives the game's own car over a truss bridge, with the solver settings of the game. Crossing
 * builds the banks, the bridge and the car, and measures how high the wheels are above the road
 * and where everything is. The car's chassis and wheels are there after the first step, so the
 * tests step before they measure. The tests check that the car crosses at its speed, that two ways
 * of solving give identical results, and that it stands still on slopes and after a fall.
 */
#include <gtest/gtest.h>

#include "engine/content/Content.h"
#include "engine/core/Log.h"
#include "engine/math/Numbers.h"
#include "physics/bodies/NodeHandle.h"
#include "physics/joints/Vehicle.h"
#include "tests/physics/world/SimulationHash.h"
#include "tests/physics/world/WorldScene.h"

namespace {

using engine::SceneObject;
using Kelo::Math::Vec2;
using KeloPhysics::Edge;
using KeloPhysics::EdgeMaterial;
using KeloPhysics::Layer;
using KeloPhysics::Node;
using KeloPhysics::Rigidbody;
using KeloPhysics::Vehicle;

// Roads and beams are equally strong. Beams don't collide, so the wheels can't touch the truss
// below the road.
std::shared_ptr<EdgeMaterial> MaterialOf(float massPerMeter, bool isRoad) {
    auto material = std::make_shared<EdgeMaterial>();
    material->strength = 300000.0f;
    material->massPerMeter = massPerMeter;
    material->enableCollision = isRoad;
    material->collisionRadius = isRoad ? 0.12f : 0.0f;
    return material;
}

// The car of the game on a truss bridge of 12 metres between two banks. Each piece of road is 2 metres long.
struct Crossing : WorldScene {
    static constexpr int NumRoads = 6;
    // The road's collision radius, and so the height of its surface above nodes at height 0. The
    // banks end at the same height, which leaves no step for the wheels.
    static constexpr float RoadTop = 0.12f;

    // From left to right. RoadHeightAt goes through them to find the one below a point.
    std::vector<Edge*> roads;
    SceneObject& car = *engine::MakeFromTemplate("templates/vehicles/compact_car");
    Vehicle& vehicle = *car.Get<Vehicle>();

    Crossing(Vec2 start, float speed) {
        world.settings = *engine::LoadAsset<Kelo::Physics::SolverSettings>("physics/solver_settings");
        // Has to follow the line above, which replaces all settings. With it, 60 steps are one
        // second.
        world.settings.frameDeltaTime = 1.0f / 60.0f;
        car.transform.SetPosition({start.x, start.y});
        vehicle._targetVelocity = speed;
        // Each bank is 200 wide, so they cover -200 to 0 and 12 to 212 and leave a gap of 12 for
        // the bridge.
        for (float x : {-100.0f, 112.0f})
            AddBox({x, RoadTop - 2.0f}, {200.0f, 4.0f}, 0.0f, Layer::Terrain).requestFullRecollision = true;

        const auto road = MaterialOf(40.0f, true), beam = MaterialOf(10.0f, false);
        std::vector<Node*> deck, chord;
        // One node more than roads. The first and the last have mass 0 and are fixed at the banks.
        // The others weigh almost nothing, so the bridge's weight comes from its edges.
        for (int i = 0; i <= NumRoads; i++) {
            const bool isAnchor = i == 0 || i == NumRoads;
            deck.push_back(&AddNode({i * 2.0f, 0.0f}, isAnchor ? 0.0f : 0.001f, isAnchor ? 0.0f : 0.12f));
        }
        for (int i = 0; i < NumRoads; i++) {
            // Halfway between two deck nodes and 1.6 below them, so each road is the upper side of
            // a triangle.
            chord.push_back(&AddNode({i * 2.0f + 1.0f, -1.6f}, 0.001f));
            roads.push_back(&AddEdge(*deck[i], *deck[i + 1], road));
            AddEdge(*deck[i], *chord[i], beam);
            AddEdge(*chord[i], *deck[i + 1], beam);
            // The first lower node has no neighbour to its left, so six of them give five beams.
            if (i > 0) AddEdge(*chord[i - 1], *chord[i], beam);
        }
    }
    // Uses the present positions of the nodes, so a sagging bridge is measured as it is. For x = 3
    // on the second road, from 2 to 4, along is 0.5. Beyond the bridge it returns 0, the height of
    // the fixed ends, which suits the banks as their surface is also 0.12 above it.
    float RoadHeightAt(float x) const {
        for (const Edge* road : roads) {
            const Vec2 a = road->node0->pos(), b = road->node1->pos();
            const float along = (x - a.x) / (b.x - a.x);
            if (along >= 0.0f && along <= 1.0f) return a.y + (b.y - a.y) * along;
        }
        return 0.0f;
    }
    // Returns the height of the lowest wheel's centre above the road below it.
    float WheelHeight() const {
        // Also the result while the car has no wheels, so a lower limit would pass and an upper
        // one fail.
        float least = 1e9f;
        for (const Rigidbody* wheel : vehicle.wheels())
            least = std::min(least, wheel->motion().com.y - RoadHeightAt(wheel->motion().com.x));
        return least;
    }
    Vec2 Place() const { return vehicle.chassis()[0]->motion().com; }
    // Nodes first, then bodies. Two results can be compared by index as long as nothing is added
    // or removed in between.
    std::vector<Vec2> Places() const {
        std::vector<Vec2> places;
        for (const auto& node : world.nodeHandles) places.push_back(node->pos());
        for (const auto& body : world.bodies) places.push_back(body->motion().com);
        return places;
    }
};

TEST(CarOnBridge, DrivesFromOneBankToTheOther) {
    // At 5 and at 20 metres a second. The car starts far enough away to reach its speed before the bridge.
    for (float speed : {5.0f, 20.0f}) {
        // Four seconds of driving ahead of the bridge: from -21 at 5 metres a second and from -81
        // at 20.
        Crossing scene({-1.0f - 4.0f * speed, 0.12f}, speed);
        // roads, sloping beams, and beams between their lower ends
        const size_t numEdges = 6 + 12 + 5;
        int steps = 0;
        // There is no chassis before the first step, and Place would read past an empty list, so
        // that is checked first. The drive ends 4 metres behind the bridge.
        while (scene.vehicle.chassis().empty() || scene.Place().x < 16.0f) {
            scene.Step();
            // Lower, a wheel would be inside the road, and higher, in the air.
            ASSERT_GT(scene.WheelHeight(), 0.3f) << speed << " at " << scene.Place().x;
            ASSERT_LT(scene.WheelHeight(), 0.8f) << speed << " at " << scene.Place().x;
            // At most 20 seconds. From -21 to 16 takes about 7.4 seconds at 5 metres a second, so
            // a car that gets stuck ends the test instead of looping forever.
            ASSERT_LT(++steps, 1200);
        }
        EXPECT_NEAR(scene.vehicle.chassis()[0]->linearVelocity().x, speed, 0.1f * speed);
        EXPECT_NEAR(scene.vehicle.chassis()[0]->motion().angle, 0.0f, 0.2f);
        EXPECT_EQ(scene.world.edgeHandles.size(), numEdges);
    }
}

TEST(CarOnBridge, DrivesTheSameWayWhenEdgesAreSolvedOneByOne) {
    uint64_t hashes[2];
    for (const bool isOneByOne : {false, true}) {
        Crossing scene({-5.0f, 0.12f}, 5.0f);
        // Post projection without any passes changes nothing, but is none of the game's settings.
        scene.world.settings.usePostProjection = isOneByOne;
        // Set in both runs, so that usePostProjection is the only difference between them.
        scene.world.settings.posSubIterations = 0;
        scene.Step(180);
        // The car must have reached the bridge, or the edges would not have been solved under its
        // load.
        EXPECT_GT(scene.Place().x, 2.0f);
        SimulationHash hash;
        hash.Add(scene.world);
        hashes[isOneByOne] = hash.Value();
    }
    EXPECT_EQ(hashes[0], hashes[1]);
}

TEST(CarOnBridge, StandsStillOnSlopes) {
    for (float x : {-10.0f, 5.3f}) {  // on the bank, and on the bridge
        // Turning gravity is the same as a slope.
        for (float degrees : {2.0f, 15.0f, -15.0f}) {
            Crossing scene({x, 0.12f}, 0.0f);
            const float angle = degrees * engine::DegreesToRadians;
            // The strength stays 9.81 and only the direction turns: 15 degrees give about (2.54,
            // -9.48).
            scene.world.settings.gravity = Vec2(engine::Sin(angle), -engine::Cos(angle)) * 9.81f;
            // Three seconds to settle on the springs and the bridge. The ten seconds after that
            // must not move the car by 5 centimetres.
            scene.Step(180);
            const Vec2 start = scene.Place();
            scene.Step(600);
            EXPECT_LT(Distance(start, scene.Place()), 0.05f) << degrees << " at " << x;
        }
    }
}

TEST(CarOnBridge, LandsAndComesToRest) {
    // Dropped from 2 metres above the height at which the other tests start.
    Crossing scene({5.3f, 2.12f}, 0.0f);
    for (int i = 0; i < 300; i++) {
        scene.Step();
        // Lower than the limit for driving, as the wheels are pressed in further on landing. They
        // still must not go through the road.
        ASSERT_GT(scene.WheelHeight(), 0.2f) << i;
    }
    for (int second = 0; second < 10; second++) {
        const std::vector<Vec2> before = scene.Places();
        scene.Step(60);
        const std::vector<Vec2> after = scene.Places();
        // Compares each second with the one before, for the bridge's nodes as well as the car, so
        // neither may keep swinging or creeping.
        for (size_t i = 0; i < before.size(); i++) ASSERT_LT(Distance(before[i], after[i]), 0.01f) << i;
    }
}

}  // namespace
