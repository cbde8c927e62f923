#include "physics/joints/WheelJointState.h"

#include <gtest/gtest.h>

#include "engine/math/Numbers.h"
#include "tests/physics/solver/SolverWorld.h"

namespace {

using Kelo::Math::Vec2;
using KeloPhysics::RigidbodyState;
using KeloPhysics::WheelJointState;

// A wheel of mass 1 below a chassis that doesn't move, and may be tilted.
struct Wheel : SolverWorld {
    WheelJointState& joint;

    explicit Wheel(float tilt = 0.0f) : joint(jointStates.emplace_back()) {
        RigidbodyState chassis;
        chassis.motion.angle = tilt;
        chassis.motion.com = {3.0f, 1.0f};
        AddBody(chassis);
        joint.pivot = {1.0f, -0.5f};

        RigidbodyState wheel;
        wheel.motion.invMass = 1.0f;
        wheel.motion.invInertia = 8.0f;
        wheel.motion.com = Pivot();
        AddBody(wheel);
    }
    Vec2 Pivot() const { return bodyStates[0].motion.TransformPoint(joint.pivot); }
    const KeloPhysics::RigidbodyState& Body() const { return bodyStates[1]; }
    // The wheel's distance from its pivot, along the axes of the chassis.
    Vec2 Offset() const {
        return bodyStates[0].motion.InverseTransformDirection(Body().motion.com - Pivot());
    }
    float Speed() const {
        return Body().motion.angVel / settings.deltaTimeForVelocity * engine::RadiansToDegrees;
    }
    void Run(int steps) {
        for (int i = 0; i < steps; i++) {
            ApplySettings();
            joint.PrepForSolving(settings, bodyStates[0], 0, bodyStates[1], 1);
            Step();
        }
    }
};

// Each combination of the solver's options has to hold the wheel and turn it at 360 degrees a second. The
// simple motor turns the other way.
TEST(WheelJoint, HingeHoldsAndMotorReachesItsSpeed) {
    for (int mode = 0; mode < 8; mode++) {
        Wheel wheel;
        wheel.settings.joints.useJointWarmstarting = mode & 1;
        wheel.settings.joints.warmstartVehicleEngine = mode & 1;
        wheel.settings.integrateInSolverIterations = mode & 2;
        wheel.joint.joint.enableMotor = true;
        wheel.joint.joint.maxMotorTorque = 5.0f;
        wheel.joint.joint.useSimpleVelocityMotor = mode & 4;
        wheel.Run(240);
        EXPECT_LT(wheel.Offset().magnitude(), 0.01f) << mode;
        EXPECT_NEAR(wheel.Speed(), mode & 4 ? 360.0f : -360.0f, 4.0f) << mode;
        EXPECT_NEAR(wheel.joint.avgVelocity, mode & 4 ? 0.0f : 360.0f, 4.0f) << mode;
    }
}

// One solve covers half of the way to the wanted speed, so two solves reach it.
TEST(WheelJoint, MotorNeverOvershoots) {
    Wheel wheel;
    wheel.settings.numIterations = 1;
    wheel.joint.joint.enableMotor = true;
    wheel.joint.joint.maxMotorTorque = std::numeric_limits<float>::infinity();
    for (float speed : {180.0f, 360.0f, 360.0f}) {
        wheel.Run(1);
        EXPECT_NEAR(wheel.Speed(), -speed, 0.01f);
    }
}

TEST(WheelJoint, TorqueLimitsTheMotor) {
    Wheel wheel;
    wheel.joint.joint.enableMotor = true;
    wheel.joint.joint.targetMotorVelocity = -36000.0f;
    wheel.joint.joint.maxMotorTorque = 0.5f;
    wheel.Run(60);
    // A torque of 0.5 on an inertia of 1/8 for one second gives 4 radians a second.
    EXPECT_NEAR(wheel.Speed() * engine::DegreesToRadians, 4.0f, 0.1f);
    EXPECT_NEAR(wheel.joint.avgTorque, -0.5f, 1e-3f);
}

TEST(WheelJoint, SuspensionCarriesTheWheelWithinItsLimits) {
    for (bool warmStarts : {false, true}) {
        for (bool hasSpring : {false, true}) {
            Wheel wheel(0.1f);
            wheel.settings.joints.useJointWarmstarting = warmStarts;
            wheel.joint.joint.enablePrismaticMovement = true;
            wheel.joint.joint.enableSpring = hasSpring;
            wheel.joint.joint.springConstant = 200.0f;
            wheel.Run(240);
            // The spring carries the wheel's weight. Without a spring, the wheel drops to its limit of 0.1.
            const float sag = hasSpring ? 9.81f * std::cos(0.1f) / 200.0f : 0.1f;
            EXPECT_NEAR(wheel.Offset().y, -sag, 0.005f) << warmStarts << hasSpring;
            EXPECT_NEAR(wheel.Offset().x, 0.0f, 0.005f) << warmStarts << hasSpring;
        }
    }
}

TEST(WheelJoint, ParkingBrakeEngagesWhenTheWheelIsSlow) {
    Wheel wheel;
    wheel.settings.joints.useJointWarmstarting = wheel.settings.joints.useParkingBrakes = true;
    wheel.joint.joint.enableMotor = true;
    wheel.joint.joint.targetMotorVelocity = 0.0f;
    wheel.joint.joint.maxMotorTorque = 5.0f;
    // The weight is beside the hinge, so it would turn the wheel.
    wheel.joint.connectedPivot = {-0.2f, 0.0f};
    wheel.bodyStates[1].motion.com += {0.2f, 0.0f};
    wheel.bodyStates[1].motion.angVel = -0.1f;
    wheel.Run(1);
    EXPECT_FALSE(wheel.joint.parkingBrakesOn);
    wheel.Run(60);
    EXPECT_TRUE(wheel.joint.parkingBrakesOn);
    const float angle = wheel.Body().motion.angle;
    wheel.Run(600);
    EXPECT_NEAR(wheel.Body().motion.angle, angle, 0.001f);

    wheel.joint.joint.targetMotorVelocity = 360.0f;
    wheel.Run(1);
    EXPECT_FALSE(wheel.joint.parkingBrakesOn);
}

}  // namespace
