#pragma once

#include <limits>

#include "physics/math/Vec2.h"

namespace KeloPhysics {

// What a vehicle's designer sets on a wheel. Speeds are in degrees, per second.
struct WheelJointSettings {
    float stiffness = 1.0f;
    float damping = 1.0f;

    // The wheel slides along an axis of the chassis instead of turning about a fixed point.
    bool enablePrismaticMovement = false;
    Kelo::Math::Vec2 prismaticAxis{0.0f, 1.0f};
    Kelo::Math::Vec2 prismaticLimits{-0.1f, 0.1f};

    bool enableSpring = false;
    float springConstant = 1000.0f;
    float dampingConstant = 1000.0f;
    float dampingConstantMultiplier = 0.005f;
    float regressionFixup_DampingMultiplier = 2.0f;

    bool enableMotor = false;
    bool useSimpleVelocityMotor = false;
    bool idleOnDownhill = false;
    float targetMotorVelocity = 360.0f;
    float maxMotorTorque = 1.0f;
    float brakingForceMultiplier = 1.0f;
    float highSpeedBrakingForceMultiplier = 1.0f;  // from twice the top speed on
    float desiredAcceleration = std::numeric_limits<float>::infinity();
    float topSpeed = std::numeric_limits<float>::infinity();

    bool drawGizmos = false;
};

}  // namespace KeloPhysics
