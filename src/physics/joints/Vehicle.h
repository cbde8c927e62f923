#pragma once

#include <limits>
#include <vector>

#include "physics/math/Vec2.h"
#include "physics/world/Action.h"

namespace KeloPhysics {

class Rigidbody;
class WheelJoint;

// The drive of a vehicle. This component is on the root of the vehicle's object and sets the masses of the
// bodies below that, and the speeds, strengths and suspensions of their wheel joints. A body that owns a
// joint is a chassis, every other one is a wheel. (The Vehicle in sim/vehicles/ is another class: the model
// that the player sees, which follows these bodies.)
//
// Settings can be changed at any time. What concerns the bodies is applied once they are in the world.
class Vehicle : public Action {
    FIELDS(Vehicle)
    enum class StrengthMethod : uint8_t { Acceleration = 0, MaxSlope = 1, TorquePerWheel = 2 };
    using Vec2 = Kelo::Math::Vec2;

    // Speeds are those of the vehicle, not of its wheels, in metres per second.
    float _mass = 0.0f;  // 0 leaves the bodies their own masses
    float _targetVelocity = 0.0f;
    float _desiredAcceleration = 0.0f;  // how hard it wants to accelerate and brake
    float _brakingForceMultiplier = 1.0f;
    float _highSpeedBrakingForceMultiplier = 1.0f;  // never below _brakingForceMultiplier
    bool _idleOnDownhill = false;  // let it roll downhill faster than it wants to, without braking
    // How strong the engine is: by the acceleration that it could reach, by the steepest slope in degrees on
    // which it holds the vehicle, or by the torque itself. `_method` says which of the three counts.
    StrengthMethod _method = StrengthMethod::Acceleration;
    float _acceleration = 0.0f;
    float _maxSlope = 0.0f;
    float _torquePerWheel = 0.0f;
    float _topSpeed = std::numeric_limits<float>::infinity();
    float _topSpeedMultiplier = 0.0f;  // the game makes the top speed from this and the target speed
    bool scaleShocksWithMass = true;   // a heavier vehicle gets a harder suspension
    float _shocksMultiplier = 1.0f;
    bool _isFlipped = false;  // the vehicle faces left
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
    // Turns the vehicle to the left, by mirroring it at a line through the point. `flipDirection`, of length
    // 1, is perpendicular to that line.
    void FlipChassisAndJoints_EditorMode(bool doFlip, Vec2 flipPoint, Vec2 flipDirection);
    // Lets the vehicle pass through everything from now on.
    void DisableCollisions();

    // What the engine's sound follows.
    float currentEngineRpm() const;
    float currentEngineTorqueFraction() const;

    float CalcCurrentMass_slow() const;
    // The mass that the engine has to accelerate: that of the vehicle, and what it takes to spin the wheels.
    float ComputeVirtualMassOfVehicle() const;

    void Created() override;
    void OnAddedToWorld() override;
    void Execute() override;

    using Joints = std::vector<engine::Ref<WheelJoint>>;
    using Bodies = std::vector<engine::Ref<Rigidbody>>;
    const Joints& poweredWheelJoints() const { return m_PoweredWheelJoints; }
    const Bodies& allBodies() const { return m_AllBodies; }  // empty until it joins the world
    const Bodies& chassis() const { return m_Chassis; }
    const Bodies& wheels() const { return m_Wheels; }

  private:
    // A suspension as the content files have it, before mass and multiplier change it.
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
    void DistributeForce(float force);
    void FlipChassisAndJoints();
    Mirror ChooseMirror();
    static void FlipChassis(Rigidbody& body, const Mirror& mirror);
    static void FlipJoint(WheelJoint& joint);

    Joints m_AllJoints;
    Joints m_PoweredWheelJoints;
    std::vector<Shock> m_Shocks;
    Bodies m_AllBodies;
    Bodies m_Chassis;
    Bodies m_Wheels;
    bool m_AreBodiesFlipped = false;
    bool m_HasEditorMirror = false;
    Mirror m_EditorMirror;
    bool m_IsInitialized = false;
};

}  // namespace KeloPhysics
