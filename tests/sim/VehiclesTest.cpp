/*
 * Checks vehicles from their record to the end of a run: how values are read and limited, how cars
 * are copied and flipped in the editor, and how they move, light up and lose speed in water. Most
 * tests use the AVehicle fixture, which sets up a course with banks and, through OpenWithCar, a
 * single car; StartRun then has to come before anything that needs physics or lamps. Boats that
 * cross the view are stepped by hand through ZedAxisVehicles. The last tests build loose scene
 * objects without a level and check drawing between planes, bus folds and parts that copy others.
 */
#include "sim/vehicles/Vehicles.h"

#include <cmath>
#include <limits>

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/picking/BoxCollider.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/scene/SceneObject.h"
#include "foundation/Prefabs.h"
#include "physics/bodies/Rigidbody.h"
#include "physics/joints/Vehicle.h"
#include "progress/Profile.h"
#include "records/level/LevelText.h"
#include "sim/GameStateSim.h"
#include "sim/checkpoints/VehicleStopTriggers.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/VehiclesUnderWater.h"
#include "sim/vehicles/ZedAxisVehicle.h"
#include "sim/vehicles/ZedAxisVehicles.h"
#include "sim/vehicles/parts/BusArticulationAnimator.h"
#include "sim/vehicles/parts/UpdateVisualCar.h"
#include "sim/vehicles/parts/VehicleLamp.h"
#include "sim/vehicles/parts/VehicleSync.h"
#include "tests/sim/Course.h"

using engine::SceneObject;
using engine::Vector3;
namespace Driver = engine::Driver;

class AVehicle : public Course {
  protected:
    AVehicle() { Banks(12.0f); }
    // The theme, the car and its place in the timeline are put into the level before Open builds
    // the scene from it. Tests find the car by the guid "car".
    void OpenWithCar(const std::string& theme = "PineMountains") {
        level.m_ThemeStubKey = theme;
        Car("car", {-20.0f, Ground}, {-6.0f, Ground});
        Timeline({{"car"}});
        Open();
    }
};

TEST(VehicleText, WhatIsLeftOutComesFromTheTemplate) {
    const auto level = LevelFromText(R"({"m_Vehicles": [{"m_PrefabName": "Van", "m_TargetSpeed": 0}],
                                         "m_ZedAxisVehicles": [{"m_PrefabName": "Sailboat"}]})",
                                     "");
    ASSERT_TRUE(level);
    EXPECT_EQ(level->m_Vehicles[0].m_Mass, 400.0f);
    // A zero that is written in the text is kept. The template fills in just what is absent, such
    // as the mass of 400 above.
    EXPECT_EQ(level->m_Vehicles[0].m_TargetSpeed, 0.0f);
    EXPECT_EQ(level->m_ZedAxisVehicles[0].m_Speed, 6.0f);
}

// Values above the limits are reduced, except for the mass.
TEST_F(AVehicle, TakesFromItsRecordWhatMakesSense) {
    // The record is a copy, so each change below affects only the vehicles created after it.
    VehicleProxy record = Car("car", {-5.0f, Ground}, {});
    record.m_BrakingForceMultiplier = 0.0f;
    record.m_ShocksMultiplier = 20.0f;
    record.m_Acceleration = 500.0f;
    record.m_Mass = 5000.0f;
    const Vehicle& car = *Vehicles::CreateVehicleFromProxy(record, 26);
    const VehicleProxy saved = car.ToProxy();
    // A braking multiplier of 0 becomes 1, shocks go from 20 down to 10 and acceleration from 500
    // down to 100, while the mass of 5000 stays.
    EXPECT_EQ((std::vector{saved.m_BrakingForceMultiplier, saved.m_ShocksMultiplier, saved.m_Acceleration,
                           saved.m_Mass}),
              (std::vector{1.0f, 10.0f, 100.0f, 5000.0f}));
    EXPECT_TRUE(car.HasModifiedPhysicsProperties());
    // Levels of version 1 didn't contain these values.
    EXPECT_FALSE(Vehicles::CreateVehicleFromProxy(record, 1)->HasModifiedPhysicsProperties());

    // A speed that isn't a number can't be limited to a range, so no vehicle is created and the
    // result is null.
    record.m_TargetSpeed = std::numeric_limits<float>::quiet_NaN();
    EXPECT_FALSE(Vehicles::CreateVehicleFromProxy(record, 26));
    record.m_PrefabName = "Unicycle";
    EXPECT_FALSE(Vehicles::CreateVehicleFromProxy(record, 26));
    // The speed is still not a number here, so the null result alone wouldn't show that the name
    // was looked up. The message does.
    EXPECT_EQ(TakeLogged("Could not find prefab Unicycle in Prefab Dictionary"), 1);
}

TEST_F(AVehicle, IsCopiedAndMovedOffOthersInTheEditor) {
    OpenWithCar();
    // One metre is less than the car's length, so the copy starts out overlapping the original.
    Vehicle& copy = *GetVehicle("car").Duplicate({1.0f, 0.0f});
    EXPECT_EQ(copy.GetTextMeshString(), "A2");
    // The copy has a guid of its own and needs a stop trigger that refers to it.
    EXPECT_TRUE(VehicleStopTriggers::FindTriggerThatStopsVehicle(copy.m_Guid));
    EXPECT_TRUE(copy.OverlapsAnyVehicle());
    copy.ResolveOverlap();
    // The copy ends up one car length to the left of the original at -20, with some tolerance for
    // the gap.
    EXPECT_NEAR(X(copy.m_Guid), -20.0f - copy.ComputeBounds().Size().x, 0.3f);

    // The car's roof is over its back seat, so the space above its front is free. Flipped, the same place is
    // in front.
    Vehicle& car = GetVehicle("car");
    const engine::Rect overTheBoot{-20.8f, Ground + 1.35f, 0.1f, 0.1f};
    EXPECT_TRUE(car.OverlapsRect(overTheBoot));
    car.m_Flipped = true;
    // The overlap test works on stored shapes, so they have to be rebuilt after m_Flipped is set
    // directly.
    car.UpdatePolygonShapes();
    EXPECT_FALSE(car.OverlapsRect(overTheBoot));
}

// A frame that falls between two steps draws the vehicle between its last two positions. What triggers signs
// and flags uses the last position itself.
TEST_F(AVehicle, IsDrawnBetweenStepsWhileItsTriggersAreExact) {
    OpenWithCar();
    StartRun();
    Driver::RunSeconds(1.5);
    // Half of a step of 1/60 second, which leaves the drawn position behind the one physics has
    // reached.
    Driver::RunFrames(1, 0.5 / 60.0);
    const Vehicle& car = GetVehicle("car");
    for (const VehicleSyncTarget* target : car.Object().GetAllBelow<VehicleSyncTarget>()) {
        const auto& body = *target->m_Source->Object().Get<KeloPhysics::Rigidbody>();
        const Vector3 exact = body.discreteTransform().position,
                      drawn = body.interpolatedTransform().position;
        // Makes sure that the two positions differ. With a car at rest the next check would pass
        // whichever of them was used.
        EXPECT_GT(exact.x - drawn.x, 0.001f);
        EXPECT_EQ(target->GetTransform().Position(), target->IsTrigger() ? exact : drawn);
        // Parts that follow the drawn position carry no collider, so nothing can touch them at a
        // place that physics doesn't know.
        EXPECT_TRUE(target->IsTrigger() || !target->Object().Get<engine::Collider>());
    }
    const SceneObject& wheel = *car.Object().FindChild("Body/FrontWheel");
    // Pressed together by the car's weight, the springs let the wheel be higher in its arch.
    EXPECT_GT(wheel.transform.LocalPosition().y, wheel.transform.LocalScale().y + 0.01f)
        << "the springs should be pressed together";
    const float angle = wheel.transform.Angle();
    Driver::RunFrames();
    // After a whole frame the wheel must have rolled on visibly, not just moved along with the
    // car.
    EXPECT_GT(std::fabs(wheel.transform.Angle() - angle), 5.0f);
}

// Volcano levels are dark.
TEST_F(AVehicle, HasItsLampsOnAtNightUntilItHasArrived) {
    Profile::m_VehicleLights = true;
    OpenWithCar("Volcano");
    const Vehicle& car = GetVehicle("car");
    // Lamps don't exist in the editor, even in a dark level with the setting on. They appear when
    // the run starts.
    EXPECT_FALSE(car.Object().GetBelow<VehicleLamp>());
    StartRun();
    EXPECT_TRUE(car.Object().GetBelow<VehicleLamp>());
    EXPECT_EQ(FinishRun(), Outcome::Passed);
    // Lamps go off 3 seconds after the flag.
    EXPECT_TRUE(RunUntil([&] { return !car.Object().GetBelow<VehicleLamp>(); }, 3.1));
    StopRun();
    // The setting is read again at each start, so the same car now runs without lamps in the same
    // dark level.
    Profile::m_VehicleLights = false;
    StartRun();
    EXPECT_FALSE(car.Object().GetBelow<VehicleLamp>());
}

TEST_F(AVehicle, HasOnlyItsDayLampsOnByDay) {
    Profile::m_VehicleLights = true;
    OpenWithCar();
    Vehicle& car = GetVehicle("car");
    car.m_DayLights = &SceneObject::Make("DayLights", &car.Object());
    // The lamp has to be below m_DayLights to be treated as a day lamp.
    const VehicleLamp& beacon = SceneObject::Make("Beacon", car.m_DayLights).Add<VehicleLamp>();
    car.TurnLightsOff();
    EXPECT_FALSE(beacon.IsActiveAndEnabled());
    StartRun();
    // The one lamp is the beacon added above. By day the run adds no others, although the setting
    // is on.
    EXPECT_EQ(car.Object().GetAllBelow<VehicleLamp>().size(), 1u);
    EXPECT_TRUE(beacon.IsActiveAndEnabled());
    EXPECT_TRUE(car.m_LightsAreOn);
}

// Mirrored letters would be unreadable, so such a vehicle is turned by 180 degrees.
TEST_F(AVehicle, WithLetteringTurnsAroundInsteadOfShowingInAMirror) {
    OpenWithCar();
    Vehicle& car = GetVehicle("car");
    car.m_RotateVisualMeshesWhenFlipped180 = true;
    const engine::Transform& wheel = car.Object().FindChild("Body/FrontWheel")->transform;
    const float ahead = wheel.Position().x - X("car");
    // Flipping twice in a row checks that the side is set rather than toggled. A second half turn
    // would bring the wheel back to the front.
    for (const bool flipped : {true, true, false}) {
        car.SetLocalScale(flipped);
        // Half a turn about the vertical axis reverses both x and z. A mirror image would reverse
        // x alone and leave a negative scale, which the last check rules out.
        EXPECT_NEAR(wheel.Position().x - X("car"), flipped ? -ahead : ahead, 1e-4f);
        EXPECT_NEAR(wheel.Forward().z, flipped ? -1.0f : 1.0f, 1e-4f);
        EXPECT_GT(wheel.Scale().x, 0.0f);
    }
}

// The car is slowed down only while one of its wheels is under water.
TEST_F(AVehicle, CanBeGivenADragUnderWater) {
    OpenWithCar();
    StartRun();
    Vehicle& car = GetVehicle("car");
    KeloPhysics::Rigidbody& chassis = *car.Physics()->chassis().front();
    // Sets a speed and applies the drag once with no physics step in between, so gravity, motor
    // and ground can't change the result.
    const auto speedLeftOf = [&](float speed) {
        chassis.SetLinearVelocity({speed, 0.0f});
        VehiclesUnderWater::instance().AfterWorldFixedUpdate();
        return chassis.linearVelocity().x;
    };
    VehiclesUnderWater::Add(car);
    VehiclesUnderWater& first = VehiclesUnderWater::instance();
    EXPECT_NEAR(speedLeftOf(1.0f), 1.0f, 1e-5f);
    // Puts one wheel below the surface by moving its centre of mass, while the rest of the car
    // stays where it is.
    car.Physics()->wheels().front()->motion().com.y = -1.0f;
    // The drag leaves 0.001 of the speed after a full second. Spread over 60 steps, each one keeps
    // 0.001^(1/60), about 0.891.
    EXPECT_NEAR(speedLeftOf(1.0f), std::pow(0.001f, 1.0f / 60.0f), 1e-4f);

    auto& manager = SceneObject::Make("Drag").Add<VehiclesUnderWaterManager>();
    // A manager placed in the scene takes over from the instance that was in use, and the car
    // added earlier is still slowed down.
    EXPECT_FALSE(first.isEnabled());
    EXPECT_EQ(manager.status(), "This is active instance");
    manager.implementation.proprtionalToSqareVelocity = true;
    // With the square of the speed a single step leaves a fifth of 1000. The share of 0.891 used
    // before would have left about 891.
    EXPECT_NEAR(speedLeftOf(1000.0f), 200.0f, 0.01f);
}

// The distance from the start to the end of the way, in metres, and the vehicle's length decide how many
// steps it takes.
TEST_F(AVehicle, ThatCrossesTakesItsTimeAndIsHeardOnItsWay) {
    Open();
    ZedAxisVehicle& boat = *ZedAxisVehicles::CreateVehicleFromProxy(
        {{3.0f, 4.0f}, {}, "VEHICLE_Sailboat", "boat", 0.0f, 0.0f, 0.0f, ""}, 7);
    // The numbers in the record are all 0, and the boat takes its default speed instead of
    // standing still.
    EXPECT_EQ(boat.m_Speed, boat.m_DefaultSpeed);
    // Three different sounds, so that the list below shows which one was played at which stage.
    boat.m_InAudioGroup = "ui_pop";
    boat.m_LoopAudioGroup = "sfx_simulation_hydraulic_lp";
    boat.m_OutAudioGroup = "ui_clear";
    StartRun();
    // The position is the boat's middle, so half its depth is added to put its near end at 15.491.
    EXPECT_FLOAT_EQ(boat.GetTransform().Position().z, 15.491f + boat.Depth() / 2.0f);
    // Empties the list, so that sounds from starting the run aren't counted as the boat's.
    TakeSounds();
    boat.StartSimulation();
    int steps = 0;
    for (; !boat.TravelledCompletelyOutOfWorld(); steps++) ZedAxisVehicles::FixedUpdateManual();
    // The boat has to cover its own depth as well to be completely out. With a depth of 2 and a
    // speed of 6, 24.945 metres take 249.45 steps, so the 250th is the first one past the end.
    EXPECT_EQ(steps, static_cast<int>((22.945f + boat.Depth()) / boat.m_Speed * 60.0f) + 1);
    ZedAxisVehicles::UpdateManual();
    EXPECT_EQ(TakeSounds(), (std::vector<std::string>{"ui_pop", "sfx_simulation_hydraulic_lp", "ui_clear"}));
    EXPECT_EQ(ZedAxisVehicles::Serialize().size(), 1u)
        << "a boat that has left the screen should still belong to the level";
}

// Boats are only drawn between two planes, so that they appear and disappear gradually.
TEST(VehicleParts, ABoatIsSeenOnlyBetweenThePlanes) {
    ZedAxisVehicle& boat =
        *ZedAxisVehicles::CreateVehicle(Prefabs::Instance().m_Sailboat, {0.0f, -0.3f, 20.0f}, {}, "");
    auto& camera = SceneObject::Make("Camera").Add<engine::Camera>();
    camera.m_Clear = engine::Camera::Clear::Color;
    camera.target = std::make_shared<engine::Texture>(64, 64);
    SceneObject &far = SceneObject::Make("Far"), &near = SceneObject::Make("Near");
    // Draws one frame with the planes at the given depths and looks at the middle pixel. Any red
    // there comes from the boat, since the background has none.
    const auto isSeen = [&](float from, float to) {
        near.transform.SetPosition({0.0f, 0.0f, from});
        far.transform.SetPosition({0.0f, 0.0f, to});
        boat.LinkToCuttingPlane(&far, &near);
        EXPECT_TRUE(camera.DrawNow());
        return camera.target->GetPixel(32, 32).r > 0.0f;
    };
    // The boat is at a depth of 20. The first pair of planes encloses it, the second ends in front
    // of it and the third begins behind it.
    EXPECT_TRUE(isSeen(10.0f, 30.0f));
    EXPECT_FALSE(isSeen(0.0f, 15.0f));
    EXPECT_FALSE(isSeen(25.0f, 30.0f));
}

// The parts between both halves of an articulated bus each turn by a share of the bend, here 20 degrees.
TEST(VehicleParts, TheFoldsOfABusShareItsBend) {
    const auto at = [](float x) {
        SceneObject& object = SceneObject::Make("Part");
        object.transform.SetPosition({x, 0.0f});
        return &object;
    };
    auto& bus = at(0.0f)->Add<BusArticulationAnimator>();
    bus.frontChassis = bus.hingeInitialPosition = at(0.0f);
    bus.rearChassis = at(0.0f);
    bus.upperArticulationBones = {at(-1.0f), at(0.0f), at(1.0f)};
    // Init works out each bone's share from the positions, so it must run while the bus is
    // straight and again whenever the bones change.
    bus.Init();
    bus.rearChassis->transform.SetAngle(-20.0f);
    bus.isFlipped = true;
    bus.UpdateArticulation();
    // Angles are read from 0 to 360, so -20 appears as 340. The first entry takes the whole bend,
    // which moves it to x = cos 20° = 0.9397. The second takes half and reads 350, and the third
    // takes none and stays in place.
    EXPECT_NEAR(bus.infos[0].transform->transform.Angle(), 340.0f, 0.01f);
    EXPECT_NEAR(bus.infos[0].transform->transform.Position().x, 0.9397f, 1e-3f);
    EXPECT_NEAR(bus.infos[1].transform->transform.Angle(), 350.0f, 0.01f);
    EXPECT_EQ(bus.infos[2].transform->transform.Position(), Vector3(-1.0f, 0.0f));
    // Two bones at the same place leave no distance to divide by. The share is then 0.5 instead of
    // the result of a division by zero.
    bus.upperArticulationBones = {at(2.0f), at(2.0f)};
    bus.Init();
    EXPECT_EQ(bus.infos[0].interpolationBetweenChassisParts, 0.5f);

    auto& follower = at(0.0f)->Add<UpdateVisualCar>();
    follower.sources = {at(3.0f)};
    follower.targets = {at(0.0f)};
    follower.sources[0]->transform.SetLocalScale({-2.0f, 2.0f, 2.0f});
    Driver::RunFrames(2);
    EXPECT_EQ(follower.targets[0]->transform.Position().x, 3.0f);
    // The target takes over the position and the mirroring, but not the size: -2 becomes -1 and 2
    // becomes 1.
    EXPECT_EQ(follower.targets[0]->transform.LocalScale(), Vector3(-1.0f, 1.0f, 1.0f));
}
