#pragma once

#include <limits>
#include <vector>

#include "physics/math/Vec2.h"
#include "physics/world/Action.h"

namespace KeloPhysics {

class Rigidbody;
class WheelJoint;

// The drive of a vehicle, on the root of its object: the bodies and wheel joints below take their speeds,
// masses and strengths from it. A body that owns a joint is a chassis, every other one is a wheel.
//
// Settings can be changed at any time. What needs the bodies waits until they are in the world.
class Vehicle : public Action {
    FIELDS(Vehicle)
    enum class StrengthMethod : uint8_t { Acceleration = 0, MaxSlope = 1, TorquePerWheel = 2 };
    using Vec2 = Kelo::Math::Vec2;

    // All speeds are those of the vehicle along its way.
    float _mass = 0.0f;  // 0: what the bodies weigh
    float _targetVelocity = 0.0f;
    float _desiredAcceleration = 0.0f;  // how hard it wants to accelerate and brake
    float _brakingForceMultiplier = 1.0f;
    float _highSpeedBrakingForceMultiplier = 1.0f;  // never below the other one
    bool _idleOnDownhill = false;
    StrengthMethod _method = StrengthMethod::Acceleration;
    float _acceleration = 0.0f;    // how hard it could accelerate with the strength that it has
    float _maxSlope = 0.0f;        // or the steepest slope that it can hold on, in degrees
    float _torquePerWheel = 0.0f;  // or the strength itself
    float _topSpeed = std::numeric_limits<float>::infinity();
    float _topSpeedMultiplier = 0.0f;  // for who derives the top speed from the target
    bool scaleShocksWithMass = true;
    float _shocksMultiplier = 1.0f;
    bool _isFlipped = false;  // it faces left
    bool isVisible = true;

    void SetTargetVelocity(float targetVelocity);
    void SetMass(float mass);
    void SetMethod(StrengthMethod method);
    void SetAcceleration(float acceleration);
    void SetMaxSlope(float degrees);
    void SetTorquePerWheel(float torque);
    void SetIdleOnDownhill(bool idleOnDownhill);
    void SetBrakingForceMultiplier(float multiplier);
    void SetHighSpeedBrakingForceMultiplier(float multiplier);
    void SetDesiredAcceleration(float acceleration);
    void SetTopSpeed(float speed);
    void SetShocksMultiplier(float multiplier);
    void SetIsFlipped(bool isFlipped);
    // Turns it to the left in the mirror that stands at the point.
    void FlipChassisAndJoints_EditorMode(bool doFlip, Vec2 flipPoint, Vec2 flipDirection);
    // Nothing in the world touches it any more.
    void DisableCollisions();

    // For the sound of the engine.
    float currentEngineRpm() const;
    float currentEngineTorqueFraction() const;

    float CalcCurrentMass_slow() const;
    // What the engine has to accelerate, with the spin of the wheels.
    float ComputeVirtualMassOfVehicle() const;

    void Created() override;
    void OnAddedToWorld() override;
    void Execute() override;

    using Joints = std::vector<engine::Ref<WheelJoint>>;
    using Bodies = std::vector<engine::Ref<Rigidbody>>;
    const Joints& poweredWheelJoints() const { return m_PoweredWheelJoints; }
    const Bodies& allBodies() const { return m_AllBodies; }  // none before it was in the world
    const Bodies& chassis() const { return m_Chassis; }
    const Bodies& wheels() const { return m_Wheels; }

  private:
    // The suspension as its designer set it.
    struct Shock {
        engine::Ref<WheelJoint> joint;
        float springConstant;
        float dampingConstant;
    };
    struct Mirror {
        Vec2 point;
        Vec2 normal;
        Vec2 Reflect(Vec2 p) const { return p - 2.0f * Dot(normal, p - point) * normal; }
    };

    void Init_GatherChassisAndWheels();
    void ApplySettings();
    void ApplySpeeds();
    void ApplyBrakes();
    void ApplyMass();
    void ApplyStrength();
    void ApplyShocks();
    void ShareForce(float force);
    void FlipChassisAndJoints();
    Mirror TakeMirror();
    static void FlipChassis(Rigidbody& body, const Mirror& mirror);
    static void FlipJoint(WheelJoint& joint);

    Joints m_AllJoints;
    Joints m_PoweredWheelJoints;
    std::vector<Shock> m_Shocks;
    Bodies m_AllBodies;
    Bodies m_Chassis;
    Bodies m_Wheels;
    bool m_WasFlipped = false;  // how the bodies stand
    bool m_HasEditorMirror = false;
    Mirror m_EditorMirror;
    bool m_IsInitialized = false;
};

}  // namespace KeloPhysics
