#include "physics/joints/Vehicle.h"

#include <gtest/gtest.h>

#include "physics/glue/listeners/VehicleWithStuckRoadListener.h"
#include "physics/joints/WheelJoint.h"
#include "physics/math/shapes/PolygonShape.h"
#include "tests/physics/world/WorldScene.h"

namespace {

using engine::SceneObject;
using Kelo::Math::Vec2;
using KeloPhysics::Layer;
using KeloPhysics::Rigidbody;
using KeloPhysics::Vehicle;
using KeloPhysics::WheelJoint;

// A chassis of mass 8 on two wheels of mass 1 and radius 0.5. It is higher in front than at the back, to show
// how it is flipped.
struct Truck : WorldScene {
    SceneObject& root = SceneObject::Make("Truck");
    Rigidbody& chassis = MakeBody("Chassis", {0.5f, 1.0f}, 8.0f);
    WheelJoint* rear = &AddWheel(-1.0f);
    WheelJoint* front = &AddWheel(1.5f);
    Vehicle* vehicle = nullptr;

    template <class Setup>
    explicit Truck(Setup setup) {
        AddCollider(chassis.Object(), {{-1.5f, 0.0f}, {-1.5f, 0.5f}, {1.5f, 1.0f}, {1.5f, 0.0f}},
                    Layer::Vehicle);
        vehicle = &root.Add<Vehicle>(setup);
        AddBox({0.0f, -1.0f}, {200.0f, 2.0f}, 0.0f, Layer::Terrain);
        Step();
    }
    Rigidbody& MakeBody(const char* name, Vec2 position, float mass) {
        SceneObject& object = SceneObject::Make(name, &root);
        object.transform.SetPosition({position.x, position.y});
        return object.Add<Rigidbody>([mass](Rigidbody& body) { body._mass = mass; });
    }
    WheelJoint& AddWheel(float x) {
        Rigidbody& wheel = MakeBody("Wheel", {x, 0.5f}, 1.0f);
        AddCollider(wheel.Object(), {{}}, Layer::Vehicle, 0.5f);
        return chassis.Object().Add<WheelJoint>([&](WheelJoint& joint) {
            joint.connectedBody = &wheel;
            joint.autoConfigureThisAnchor = true;
            joint.enablePrismaticMovement = joint.enableSpring = joint.enableMotor = true;
            joint.springConstant = 800.0f;
        });
    }
    // The bodies' centres of mass, and where each wheel is attached to the chassis: relative to the origin of
    // the chassis, and to its centre of mass.
    std::vector<Vec2> Places() const {
        std::vector<Vec2> places;
        for (const Rigidbody* body : vehicle->allBodies()) places.push_back(body->motion().com);
        for (const WheelJoint* joint : {rear, front}) {
            places.push_back(joint->anchor);
            places.push_back(joint->state().pivot);
        }
        return places;
    }
};

// 10 metres a second at a radius of 0.5 are 20 radians, or 1145.913 degrees, a second.
TEST(Vehicle, SpeedsAreThoseOfTheWheelsRims) {
    for (bool isFlipped : {false, true}) {
        Truck truck([&](Vehicle& vehicle) {
            vehicle._targetVelocity = vehicle._desiredAcceleration = vehicle._topSpeed = 10.0f;
            vehicle._isFlipped = isFlipped;
        });
        for (const WheelJoint* joint : {truck.rear, truck.front}) {
            EXPECT_NEAR(joint->targetMotorVelocity, isFlipped ? -1145.913f : 1145.913f, 1e-3f);
            EXPECT_NEAR(joint->desiredAcceleration, 1145.913f, 1e-3f);
            EXPECT_NEAR(joint->topSpeed, 1145.913f, 1e-3f);
        }
    }
}

TEST(Vehicle, StrengthIsSharedAndMassScalesWhatCarriesIt) {
    Truck truck([](Vehicle& vehicle) { vehicle._acceleration = 3.0f; });
    truck.front->maxMotorTorque = 3.0f * truck.rear->maxMotorTorque;
    const auto force = [&] { return (truck.front->maxMotorTorque + truck.rear->maxMotorTorque) / 0.5f; };
    for (int i = 0; i < 2; i++) {
        truck.vehicle->SetAcceleration(2.0f);
        // The mass of all bodies, and for each wheel its inertia divided by its radius (0.25), because it
        // also has to turn.
        EXPECT_NEAR(force(), 2.0f * (10.0f + 2.0f * 0.25f), 1e-3f);
    }
    EXPECT_GT(truck.front->maxMotorTorque, truck.rear->maxMotorTorque);

    truck.vehicle->_maxSlope = 30.0f;
    truck.vehicle->SetMethod(Vehicle::StrengthMethod::MaxSlope);
    // On a slope of 30 degrees, half of the weight pulls the truck back.
    EXPECT_NEAR(force(), 9.81f / 2.0f * 10.0f, 1e-3f);

    truck.vehicle->_shocksMultiplier = 3.0f;
    for (int i = 0; i < 2; i++) {
        truck.vehicle->SetMass(20.0f);
        EXPECT_NEAR(truck.vehicle->CalcCurrentMass_slow(), 20.0f, 1e-4f);
        EXPECT_NEAR(truck.chassis.mass(), 16.0f, 1e-4f);
        EXPECT_NEAR(truck.rear->springConstant, 800.0f * 2.0f * 3.0f, 0.1f);
        EXPECT_NEAR(force(), 9.81f / 2.0f * 20.0f, 1e-3f);
    }

    truck.vehicle->_torquePerWheel = 0.0f;
    truck.vehicle->SetMethod(Vehicle::StrengthMethod::TorquePerWheel);
    EXPECT_EQ(truck.vehicle->currentEngineTorqueFraction(), 0.0f);
    truck.vehicle->SetMethod(Vehicle::StrengthMethod::Acceleration);
    EXPECT_EQ(force(), 0.0f);

    truck.vehicle->SetMass(0.0f);
    EXPECT_NEAR(truck.vehicle->_mass, 20.0f, 1e-4f);
    for (Rigidbody* body : truck.vehicle->allBodies()) body->SetMass(0.0f);
    truck.vehicle->SetMass(5.0f);
    EXPECT_EQ(truck.chassis.mass(), 0.0f);
}

TEST(Vehicle, FlipsAboutTheMiddleOfItsWheels) {
    Truck truck([](Vehicle&) {});
    truck.rear->prismaticAxis = Vec2(0.3f, 1.0f).normalized();
    const std::vector<Vec2> before = truck.Places();
    truck.vehicle->SetIsFlipped(true);
    truck.vehicle->SetIsFlipped(true);
    const std::vector<Vec2> flipped = truck.Places();
    EXPECT_NEAR(flipped[0].x, 0.5f - before[0].x, 1e-4f);  // the middle between the wheels is at 0.25
    EXPECT_NEAR(flipped[1].x, before[2].x, 1e-4f);
    EXPECT_NEAR(flipped[3].x, -before[3].x, 1e-4f);
    EXPECT_LT(truck.rear->prismaticAxis.x, 0.0f);
    // The truck faces left now, and its collision shapes have moved with the bodies.
    const Kelo::Physics::ShapeHandle& shape = truck.chassis._shapeHandleIndices[0].Get();
    EXPECT_NEAR(shape.shape->GetAabb(shape.t2, 0.0f).min.x, -1.5f, 1e-3f);
    EXPECT_LT(truck.chassis.GetTransform().LocalScale().x, 0.0f);
    // It still stands on its wheels.
    truck.Step(120);
    EXPECT_NEAR(truck.rear->connectedBody->motion().com.y, 0.5f, 0.02f);

    Truck other([](Vehicle&) {});
    const std::vector<Vec2> start = other.Places();
    other.vehicle->SetIsFlipped(true);
    other.vehicle->SetIsFlipped(false);
    const std::vector<Vec2> end = other.Places();
    for (size_t i = 0; i < start.size(); i++) EXPECT_LT(Distance(start[i], end[i]), 1e-5f) << i;

    other.vehicle->FlipChassisAndJoints_EditorMode(false, {}, {});
    EXPECT_EQ(other.vehicle->_isFlipped, false);
    other.vehicle->FlipChassisAndJoints_EditorMode(true, {10.0f, 0.0f}, {1.0f, 0.0f});
    EXPECT_NEAR(other.Places()[1].x, 20.0f - start[1].x, 1e-4f);
}

// The engine's sound has 500 revolutions per minute for each metre per second, and at least 500.
TEST(Vehicle, DrivesEitherWayAndIsHeard) {
    for (bool isFlipped : {false, true}) {
        Truck truck([&](Vehicle& vehicle) {
            vehicle._targetVelocity = 5.0f;
            vehicle._acceleration = 4.0f;
            vehicle._desiredAcceleration = 20.0f;
            vehicle._isFlipped = isFlipped;
        });
        EXPECT_EQ(truck.vehicle->currentEngineRpm(), 500.0f);
        truck.Step(30);
        EXPECT_GT(truck.vehicle->currentEngineTorqueFraction(), 0.1f);
        truck.Step(270);
        EXPECT_NEAR(truck.chassis.linearVelocity().x, isFlipped ? -5.0f : 5.0f, 0.2f);
        EXPECT_NEAR(truck.vehicle->currentEngineRpm(), 2500.0f, 100.0f);
        truck.vehicle->SetTargetVelocity(0.0f);
        truck.Step(300);
        EXPECT_NEAR(truck.chassis.linearVelocity().x, 0.0f, 0.01f);

        truck.vehicle->DisableCollisions();
        truck.Step(60);
        EXPECT_LT(truck.chassis.motion().com.y, 0.0f);
    }
}

// A vehicle that leaves the world and comes back must not add its listeners again.
TEST(Vehicle, WatchesForRoadsInItselfOnce) {
    Truck truck([](Vehicle&) {});
    const size_t listeners = truck.world.worldListeners.size();
    truck.vehicle->SetEnabled(false);
    truck.Step();
    truck.vehicle->SetEnabled(true);
    truck.Step();
    EXPECT_EQ(truck.root.GetAllBelow<KeloPhysics::VehicleWithStuckRoadListener>().size(), 1u);
    EXPECT_EQ(truck.chassis.collisionListeners.size(), 1u);
    EXPECT_EQ(truck.world.worldListeners.size(), listeners);
}

}  // namespace
