#pragma once

#include <limits>

#include "physics/math/Vec2.h"

namespace KeloPhysics {

// What the content files say about a wheel. Speeds are in degrees per second, accelerations per second
// squared.
struct WheelJointSettings {
    // How much of an error the joint corrects, as a share of what the solver's settings say.
    float stiffness = 1.0f;
    float damping = 1.0f;

    // The suspension: the wheel can slide along an axis of the chassis, between two limits.
    bool enablePrismaticMovement = false;
    Kelo::Math::Vec2 prismaticAxis{0.0f, 1.0f};
    Kelo::Math::Vec2 prismaticLimits{-0.1f, 0.1f};

    bool enableSpring = false;
    float springConstant = 1000.0f;   // force per metre
    float dampingConstant = 1000.0f;  // force per metre per second, once multiplied by the next two fields
    float dampingConstantMultiplier = 0.005f;
    float regressionFixup_DampingMultiplier = 2.0f;

    bool enableMotor = false;
    bool useSimpleVelocityMotor = false;  // for shapes of a level that turn by themselves
    bool idleOnDownhill = false;  // a wheel that turns the right way isn't braked when it gets too fast
    float targetMotorVelocity = 360.0f;
    float maxMotorTorque = 1.0f;
    float brakingForceMultiplier = 1.0f;
    float highSpeedBrakingForceMultiplier = 1.0f;  // from twice the top speed on
    float desiredAcceleration = std::numeric_limits<float>::infinity();
    float topSpeed = std::numeric_limits<float>::infinity();

    bool drawGizmos = false;
};

}  // namespace KeloPhysics
