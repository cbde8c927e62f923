/*
 * Sends a car over a truss bridge, first to x > 13.3 and then back to x < -1.3, and checks every
 * 0.1 s that it is still above the road. Both trips together must take less than 30 s of simulated
 * time, which also ends the loop if the car gets stuck.
 */
#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "engine/platform/Driver.h"
#include "engine/scene/Scene.h"
#include "physics/bodies/Rigidbody.h"
#include "physics/joints/Vehicle.h"
#include "physics/world/World.h"

using engine::Driver::RunSeconds;

// The car drives to the other bank and back again. Its road is at a height of 5 metres.
TEST(SampleScenes, TheTrussBridgeCarriesACar) {
    ASSERT_TRUE(engine::Scene::Load("viewers/boxes"));
    RunSeconds(0.1);
    const auto& world = *KeloPhysics::World::instance();
    const size_t edges = world.edgeHandles.size();
    const KeloPhysics::Rigidbody& car = *engine::Scene::Find<KeloPhysics::Vehicle>()->chassis().front();
    for (bool isBack : {false, true}) {
        const auto hasArrived = [&] {
            return isBack ? car.motion().com.x < -1.3f : car.motion().com.x > 13.3f;
        };
        while (!hasArrived() && world.timeElapsed < 30.0f) {
            RunSeconds(0.1);
            ASSERT_GT(car.motion().com.y, 5.0f);
        }
    }
    EXPECT_LT(world.timeElapsed, 30.0f);
    // The bridge must have held: no edge was lost on the way.
    EXPECT_EQ(world.edgeHandles.size(), edges);
    EXPECT_TRUE(engine::TakeLog().empty());
    engine::Scene::Clear();
}
