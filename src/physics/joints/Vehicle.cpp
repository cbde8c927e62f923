/*
 * Turns the settings of a vehicle into motor speeds, torques, brakes, springs and masses of its
 * joints and bodies, and mirrors the vehicle when it is flipped. Created collects the joints,
 * OnAddedToWorld then sorts the bodies into chassis and wheels and applies all settings, and
 * Execute tries again as long as that hasn't succeeded. Later, the setters store a value and rerun
 * the steps that depend on it. Mass has to be settled before strength, because two of the three
 * strength methods derive their force from it.
 */
#include "physics/joints/Vehicle.h"

#include <algorithm>
#include <cmath>

#include "engine/content/FieldValues.h"
#include "engine/core/Assert.h"
#include "engine/core/Log.h"
#include "engine/math/Numbers.h"
#include "physics/bodies/Rigidbody.h"
#include "physics/collision/Collide.h"
#include "physics/glue/listeners/VehicleWithStuckRoadListener.h"
#include "physics/joints/WheelJoint.h"
#include "physics/math/shapes/PolygonShape.h"
#include "physics/world/World.h"

namespace KeloPhysics {

using engine::DegreesToRadians;
using engine::RadiansToDegrees;
using Kelo::Physics::ShapeHandleIndex;

// The game has another component called Vehicle. In content files, this one is called PhysicsVehicle.
using PhysicsVehicle = Vehicle;
FIELDS_OF_DERIVED(PhysicsVehicle, Action, _mass, _targetVelocity, _desiredAcceleration,
                  _brakingForceMultiplier, _highSpeedBrakingForceMultiplier, _idleOnDownhill, _method,
                  _acceleration, _maxSlope, _torquePerWheel, _topSpeed, _topSpeedMultiplier,
                  scaleShocksWithMass, _shocksMultiplier, _isFlipped, isVisible)

namespace {

// A wheel is a disc. If a body has several, they are of one size.
float RadiusOf(const Rigidbody& wheel) {
    ASSERT(!wheel._shapeHandleIndices.empty());
    return wheel._shapeHandleIndices.front().Get().shape->radius;
}

// A body that has left the world, or has no shapes, is passed over.
bool HasShapes(const Rigidbody* body) {
    if (body && body->isAddedToWorld() && !body->_shapeHandleIndices.empty()) return true;
    engine::LogWarning("Earlier possible crash in release?");
    return false;
}

// Leaves out joints that are null and joints whose wheel is gone or has no shapes, so visitors can
// use the radius without checking.
template <class Visit>
void ForEachWheel(const Vehicle::Joints& joints, Visit visit) {
    for (WheelJoint* joint : joints)
        if (joint && HasShapes(joint->connectedBody)) visit(*joint, RadiusOf(*joint->connectedBody));
}

float SumOfMasses(const Vehicle::Bodies& bodies) {
    float sum = 0.0f;
    for (const Rigidbody* body : bodies)
        if (body) sum += body->mass();
    return sum;
}

}  // namespace

void Vehicle::Created() {
    Action::Created();
    for (WheelJoint* joint : Object().GetAllBelow<WheelJoint>()) {
        m_AllJoints.emplace_back(joint);
        // A joint without prismatic movement is neither a shock nor a powered wheel, even if its
        // motor is enabled. It stays in m_AllJoints, as flipping has to mirror it too.
        if (!joint->enablePrismaticMovement) continue;
        // These constants are the reference for ApplyShocks, so they are copied before any setting
        // has changed them.
        m_Shocks.push_back({joint, joint->springConstant, joint->dampingConstant});
        if (joint->enableMotor) m_PoweredWheelJoints.emplace_back(joint);
    }
}

void Vehicle::OnAddedToWorld() {
    Init_GatherChassisAndWheels();
    ApplySettings();
}

void Vehicle::Execute() {
    // Catches up when ApplySettings gave up earlier because the bodies had no mass.
    if (!m_IsInitialized) ApplySettings();
}

void Vehicle::Init_GatherChassisAndWheels() {
    m_AllBodies.clear();
    m_Chassis.clear();
    m_Wheels.clear();
    for (Rigidbody* body : Object().GetAllBelow<Rigidbody>()) {
        // A body that owns a joint belongs to the chassis; the rest count as wheels. Needs
        // m_AllJoints from Created. Both lists keep the order in which the bodies are found, and
        // ChooseMirror and FlipChassisAndJoints depend on it.
        const bool ownsJoint = std::any_of(m_AllJoints.begin(), m_AllJoints.end(), [body](WheelJoint* joint) {
            return joint && joint->body() == body;
        });
        m_AllBodies.emplace_back(body);
        (ownsJoint ? m_Chassis : m_Wheels).emplace_back(body);
    }
    auto* listener = Object().Get<VehicleWithStuckRoadListener>();
    if (!listener) listener = &Object().Add<VehicleWithStuckRoadListener>();
    listener->Watch(m_AllBodies);
}

void Vehicle::ApplySettings() {
    // Keeps braking at high speed at least as strong as normal braking: with 1.5 and 2, both
    // become 2.
    _highSpeedBrakingForceMultiplier = std::max(_highSpeedBrakingForceMultiplier, _brakingForceMultiplier);
    // Leaves m_IsInitialized false, so that Execute comes back here.
    if (SumOfMasses(m_AllBodies) == 0.0f) return;
    ApplyMass();
    ApplyStrength();
    ApplyBrakes();
    // _isFlipped is the wish and m_AreBodiesFlipped the present state. Comparing them keeps a
    // repeated call from mirroring the vehicle back.
    if (_isFlipped != m_AreBodiesFlipped) FlipChassisAndJoints();
    ApplySpeeds();
    m_IsInitialized = true;
}

// A wheel that rolls turns by speed / radius, in radians per second.
void Vehicle::ApplySpeeds() {
    if (!isAddedToWorld()) return;
    ForEachWheel(m_PoweredWheelJoints, [this](WheelJoint& joint, float radius) {
        // The small addend avoids a division by zero. At 5 metres per second and a radius of 0.5,
        // a wheel turns by 10 radians, or about 573 degrees, per second.
        const float invRadius = 1.0f / (radius + 1e-6f);
        // Only the target velocity changes its sign in a flipped vehicle; the acceleration and the
        // top speed are passed on as they are.
        joint.targetMotorVelocity =
            (_isFlipped ? -_targetVelocity : _targetVelocity) * invRadius * RadiansToDegrees;
        joint.desiredAcceleration = _desiredAcceleration * invRadius * RadiansToDegrees;
        joint.topSpeed = _topSpeed * invRadius * RadiansToDegrees;
    });
}

void Vehicle::ApplyBrakes() {
    for (WheelJoint* joint : m_PoweredWheelJoints) {
        if (!joint) continue;
        joint->idleOnDownhill = _idleOnDownhill;
        joint->brakingForceMultiplier = _brakingForceMultiplier;
        joint->highSpeedBrakingForceMultiplier = _highSpeedBrakingForceMultiplier;
    }
}

void Vehicle::ApplyMass() {
    const float current = SumOfMasses(m_AllBodies);
    if (current == 0.0f) return;  // the vehicle was frozen when it left the world's bounds
    if (_mass > 0.0f) {
        // Scales all bodies alike, which keeps their share of the total: if 1200 is wanted and the
        // bodies have 600 and 200, the ratio is 1.5 and they get 900 and 300. Inertia is
        // proportional to mass for an unchanged shape, so it takes the same ratio.
        const float ratio = _mass / current;
        for (Rigidbody* body : m_AllBodies) {
            if (!body) continue;
            body->SetMass(body->mass() * ratio);
            body->SetInertia(body->inertia() * ratio);
        }
    }
    // A setting of 0 or less keeps the masses of the bodies. Reading the sum back gives
    // ApplyShocks and the MaxSlope method a real mass in that case too.
    _mass = SumOfMasses(m_AllBodies);
    ApplyShocks();
}

// Starts from the values of the content files each time, so that no change is ever applied twice.
void Vehicle::ApplyShocks() {
    if (m_AllBodies.empty()) return;
    float designedMass = 0.0f;
    for (const Rigidbody* body : m_AllBodies)
        if (body) designedMass += body->_mass;
    // A vehicle designed with 1000 that now weighs 1500 gets 1.5 times the multiplier, so its
    // springs carry the added load. Without a designed mass, the multiplier stands alone.
    const float strength =
        _shocksMultiplier * (scaleShocksWithMass && designedMass > 0.0f ? _mass / designedMass : 1.0f);
    for (const Shock& shock : m_Shocks) {
        if (!shock.joint) continue;
        shock.joint->springConstant = shock.springConstant * strength;
        shock.joint->dampingConstant = shock.dampingConstant * strength;
    }
}

void Vehicle::ApplyStrength() {
    if (!isAddedToWorld()) return;
    switch (_method) {
        case StrengthMethod::Acceleration:
            return DistributeForce(std::max(0.0f, _acceleration) * ComputeVirtualMassOfVehicle());
        case StrengthMethod::MaxSlope: {
            // The part of gravity that pulls the vehicle down the slope. At 30 degrees it is half:
            // a mass of 1000 under a gravity of 10 needs a force of 5000.
            const float pull = engine::Sin(_maxSlope * DegreesToRadians) * world->settings.gravityMagnitude;
            return DistributeForce(std::max(0.0f, pull) * _mass);
        }
        case StrengthMethod::TorquePerWheel:
            // Sets the torques directly, without sharing a total. They become the ratio that
            // DistributeForce starts from if the method changes later.
            for (WheelJoint* joint : m_PoweredWheelJoints)
                if (joint) joint->maxMotorTorque = std::max(0.0f, _torquePerWheel);
    }
}

// Shares a driving force among the powered wheels, in the same ratio as they have shared it so far. At the
// rim of a wheel, a torque gives the force torque / radius.
void Vehicle::DistributeForce(float force) {
    float sum = 0.0f;
    // The sum has to be complete before the second pass overwrites the torques. With torques of 30
    // and 10 at radii of 0.5, the rim forces are 60 and 20; a new force of 400 is shared 0.75 to
    // 0.25 and gives torques of 150 and 50.
    ForEachWheel(m_PoweredWheelJoints,
                 [&](const WheelJoint& joint, float radius) { sum += joint.maxMotorTorque / radius; });
    ForEachWheel(m_PoweredWheelJoints, [&](WheelJoint& joint, float radius) {
        // The test on the squared sum avoids dividing by nearly nothing; the torques then become
        // 0.
        const float fraction = sum * sum > 1e-12f ? joint.maxMotorTorque / radius / sum : 0.0f;
        joint.maxMotorTorque = radius * (force * fraction);
    });
}

float Vehicle::CalcCurrentMass_slow() const {
    return SumOfMasses(m_AllBodies);
}

void Vehicle::DisableCollisions() {
    for (Rigidbody* body : m_AllBodies) {
        if (!HasShapes(body)) continue;
        for (ShapeHandleIndex shape : body->_shapeHandleIndices) shape.Get().layer = Layer::CollideNothing;
    }
}

float Vehicle::currentEngineRpm() const {
    float sum = 0.0f;
    int count = 0;
    ForEachWheel(m_PoweredWheelJoints, [&](const WheelJoint& joint, float radius) {
        // Converts degrees per second to the speed at the rim. Signs are kept, so wheels that turn
        // against each other cancel out. Rim speeds of 4 and 6 average 5, which gives 2500.
        sum += joint.currentVelocity() * DegreesToRadians * radius;
        count++;
    });
    // 500 for each metre per second, from 500 up to 5000. The sound is the same whichever way the vehicle
    // faces or drives.
    return engine::Clamp(std::fabs(sum) / std::max(1, count), 1.0f, 10.0f) * 500.0f;
}

float Vehicle::currentEngineTorqueFraction() const {
    float used = 0.0f, available = 0.0f;
    for (const WheelJoint* joint : m_PoweredWheelJoints) {
        if (!joint) continue;
        used += joint->currentTorque();
        available += joint->maxMotorTorque;
    }
    // Torques are summed with their signs: 30 and -10, with 50 available at each wheel, give 20 /
    // 100 = 0.2. Without any torque available, the result is 0.
    return available > 1e-6f ? std::fabs(used) / available : 0.0f;
}

// Spinning up a rolling wheel takes as much force as accelerating an additional mass of inertia / radius^2.
// This function uses inertia / radius instead, and the strengths of all vehicles were chosen with that.
float Vehicle::ComputeVirtualMassOfVehicle() const {
    float mass = SumOfMasses(m_Chassis);
    // A chassis of 1000 and one wheel with mass 20, inertia 2 and radius 0.5 give 1000 + 20 + 4 =
    // 1024.
    for (const Rigidbody* wheel : m_Wheels)
        if (HasShapes(wheel)) mass += wheel->mass() + wheel->inertia() / (RadiusOf(*wheel) + 1e-12f);
    return mass;
}

void Vehicle::SetTargetVelocity(float targetVelocity) {
    _targetVelocity = targetVelocity;
    ApplySpeeds();
}

void Vehicle::SetDesiredAcceleration(float acceleration) {
    _desiredAcceleration = acceleration;
    ApplySpeeds();
}

void Vehicle::SetTopSpeed(float speed) {
    _topSpeed = speed;
    ApplySpeeds();
}

void Vehicle::SetMass(float mass) {
    _mass = mass;
    ApplyMass();
    // The driving force may depend on the mass, so it is computed again after ApplyMass.
    ApplyStrength();
}

void Vehicle::SetMethod(StrengthMethod method) {
    _method = method;
    ApplyStrength();
}

void Vehicle::SetAcceleration(float acceleration) {
    _acceleration = acceleration;
    ApplyStrength();
}

void Vehicle::SetMaxSlope(float degrees) {
    _maxSlope = degrees;
    ApplyStrength();
}

void Vehicle::SetTorquePerWheel(float torque) {
    _torquePerWheel = torque;
    ApplyStrength();
}

void Vehicle::SetIdleOnDownhill(bool idleOnDownhill) {
    _idleOnDownhill = idleOnDownhill;
    ApplyBrakes();
}

void Vehicle::SetBrakingForceMultiplier(float multiplier) {
    _brakingForceMultiplier = multiplier;
    ApplyBrakes();
}

void Vehicle::SetHighSpeedBrakingForceMultiplier(float multiplier) {
    _highSpeedBrakingForceMultiplier = multiplier;
    ApplyBrakes();
}

void Vehicle::SetShocksMultiplier(float multiplier) {
    _shocksMultiplier = multiplier;
    ApplyShocks();
}

void Vehicle::SetIsFlipped(bool isFlipped) {
    _isFlipped = isFlipped;
    // If the vehicle can't be flipped now, the wish stays in _isFlipped and the next ApplySettings
    // tries again.
    if (_isFlipped != m_AreBodiesFlipped) FlipChassisAndJoints();
}

void Vehicle::FlipChassisAndJoints_EditorMode(bool doFlip, Vec2 flipPoint, Vec2 flipDirection) {
    if (!doFlip) return;
    // Has to be stored before SetIsFlipped, which may flip at once and then asks ChooseMirror for
    // it. Passing false for doFlip leaves the vehicle as it is; it doesn't turn it back.
    m_EditorMirror = {flipPoint, flipDirection};
    m_HasEditorMirror = true;
    SetIsFlipped(true);
}

// The mirror is in the middle between the first and the last wheel, perpendicular to the line through them.
Vehicle::Mirror Vehicle::ChooseMirror() {
    // The editor's mirror serves for one flip; later flips work it out from the wheels again.
    if (std::exchange(m_HasEditorMirror, false)) return m_EditorMirror;
    if (m_Wheels.empty()) return {m_Chassis.front()->motion().com, {}};
    const Vec2 first = m_Wheels.front()->motion().com, last = m_Wheels.back()->motion().com;
    return {(first + last) * 0.5f, (last - first).normalized()};
}

void Vehicle::FlipChassisAndJoints() {
    const auto isThere = [](const Rigidbody* body) { return body && body->isAddedToWorld(); };
    // Either the whole vehicle is mirrored or nothing is. On this return m_AreBodiesFlipped stays
    // unchanged, so a later call can still do the flip.
    if (!isAddedToWorld() || m_Chassis.empty() ||
        !std::all_of(m_AllBodies.begin(), m_AllBodies.end(), isThere))
        return;
    const Mirror mirror = ChooseMirror();
    // The rear part of an articulated vehicle becomes its front one.
    std::vector<float> angles;
    // Copied first, because the loop below overwrites them. It hands them out from the back:
    // angles of 0.1 and 0.3 become 0.3 and 0.1.
    for (const Rigidbody* body : m_Chassis) angles.push_back(body->motion().angle);
    for (Rigidbody* body : m_Chassis) {
        FlipChassis(*body, mirror);
        body->motion().angle = angles.back();
        angles.pop_back();
    }
    for (Rigidbody* wheel : m_Wheels) {
        wheel->motion().com = mirror.Reflect(wheel->motion().com);
        wheel->motion().angle = -wheel->motion().angle;
    }
    for (WheelJoint* joint : m_AllJoints)
        if (joint) FlipJoint(*joint);
    m_AreBodiesFlipped = _isFlipped;
    // The target velocity depends on _isFlipped, so the motors need their new sign.
    ApplySpeeds();
    for (Rigidbody* body : m_AllBodies) {
        for (ShapeHandleIndex shape : body->_shapeHandleIndices) {
            // The bodies were moved by hand, so the cached transforms of their shapes are out of
            // date. They are computed anew, and the shapes are marked for the collision code.
            shape.Get().CacheTransform2(world->settings.nodeToMotionVelocityMultiplier);
            world->collide->invalidateShapeIndices.insert(shape);
        }
        body->PostFixedUpdate_Manual();
        // For debugging, the flipped vehicle is brought to a standstill and loses its mass and
        // inertia.
        if (!world->debug_freezeVehicleAfterFlip) continue;
        body->motion().SetZeroVelocity();
        body->SetMass(0.0f);
        body->SetInertia(0.0f);
    }
}

void Vehicle::FlipJoint(WheelJoint& joint) {
    // Anchors and axis are relative to the bodies, so mirroring them takes no more than a change
    // of sign in x.
    joint.anchor.x = -joint.anchor.x;
    joint.connectedAnchor.x = -joint.connectedAnchor.x;
    joint.prismaticAxis.x = -joint.prismaticAxis.x;
    if (!joint.isAddedToWorld()) return;
    // A joint in the world also has pivots in its state, which must match the flipped anchors.
    joint.state().pivot.x = -joint.state().pivot.x;
    joint.state().connectedPivot.x = -joint.state().connectedPivot.x;
}

void Vehicle::FlipChassis(Rigidbody& body, const Mirror& mirror) {
    for (ShapeHandleIndex index : body._shapeHandleIndices) {
        Shape* const shape = index.Get().shape;
        // The cast below is valid for polygons alone, so a chassis must not have shapes of another
        // type.
        ASSERT(shape->type == Shape::Type::Polygon);
        static_cast<PolygonShape*>(shape)->FlipX(0.0f);
    }
    RigidbodyState& state = body.state();
    // The offset within the body is mirrored at x = 0, like the shapes, while the centre of mass
    // in the world is reflected at the vehicle's mirror. Both have to change together, or the
    // shapes would no longer fit the body's position.
    state.comTbody.x = -state.comTbody.x;
    state.motion.com = mirror.Reflect(state.motion.com);
    body.flipScaleX = !body.flipScaleX;
}

}  // namespace KeloPhysics
