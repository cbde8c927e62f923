/*
 * Runs a rigid body from its colliders to the pose of its object. On joining a world, colliders
 * become polygons, polygons get shape handles, and mass, inertia and centre of mass are worked out
 * from them. The state lives in the body itself until it has an index in the world, and is copied
 * back when it leaves. The simulation moves the centre of mass, while the scene object has its own
 * origin, so each pose is converted with the stored offset between the two. Velocities are stored
 * per integration and converted to seconds on access.
 */
#include "physics/bodies/Rigidbody.h"

#include <algorithm>
#include <cmath>
#include <functional>

#include "engine/content/FieldValues.h"
#include "engine/core/Assert.h"
#include "engine/core/Log.h"
#include "engine/math/Numbers.h"
#include "foundation/Mathf.h"
#include "foundation/Registry.h"
#include "physics/bodies/CenterOfMassModifier.h"
#include "physics/collision/Collide.h"
#include "physics/glue/PolygonCollider.h"
#include "physics/math/shapes/InertiaComputer.h"
#include "physics/math/shapes/SurfaceMaterial.h"
#include "physics/world/World.h"

namespace KeloPhysics {

using engine::Quaternion;
using engine::Vector3;
using Kelo::Math::Transform3;
using Kelo::Physics::ShapeHandle;
using Kelo::Physics::ShapeHandleIndex;
using Scene::PolygonCollider;

FIELDS_OF_DERIVED(Rigidbody, LoggingWorldObject, _mass, inertiaMultiplierDebug, requestFullRecollision,
                  flipScaleX, _collisionGroupParent)

void Rigidbody::Enabled() {
    LoggingWorldObject::Enabled();
    Common::Base2::Registry<Rigidbody>::Add(this);
}

void Rigidbody::Disabled() {
    LoggingWorldObject::Disabled();
    Common::Base2::Registry<Rigidbody>::Remove(this);
}

// The index decides, not the world pointer: while CreateSimulationBody runs, the world is set but
// the state is still the body's own.
RigidbodyState& Rigidbody::state() {
    return isAddedToWorld() ? world->bodyStates[worldIdx] : m_StateOutsideWorld;
}

void Rigidbody::SetWorldAndIndex(World* newWorld, int index) {
    world = newWorld;
    worldIdx = static_cast<int16_t>(index);
    if (!world) return;
    // Shapes find their motion by this index, so they must be updated whenever the body gets
    // another one.
    for (ShapeHandleIndex shape : _shapeHandleIndices) shape.Get().motionIdx = worldIdx;
}

// Keeps the list right when a shape handle has moved to another index. An index that is not in the
// list is ignored.
void Rigidbody::UpdateShapeHandleIndex(int16_t oldIndex, int16_t newIndex) {
    const auto found = std::find(_shapeHandleIndices.begin(), _shapeHandleIndices.end(), oldIndex);
    if (found != _shapeHandleIndices.end()) *found = newIndex;
}

void Rigidbody::CreateSimulationBody(World& newWorld) {
    ASSERT(!isAddedToWorld());
    // The steps depend on each other: AddShapes and InitMotion need the world, both need the
    // polygons, and the loop at the end needs the pose that InitMotion caches.
    world = &newWorld;
    CreateShapesFromColliders();
    AddShapes();
    InitMotion();
    for (ShapeHandleIndex shape : _shapeHandleIndices) {
        shape.Get().t2 = m_StateOutsideWorld.t2;
        shape.Get().fastLinearVel = m_StateOutsideWorld.motion.linVel;
    }
}

// Makes convex shapes of the colliders. These stay with the body, in case it leaves the world and comes back.
void Rigidbody::CreateShapesFromColliders() {
    const Transform2 shapeOrigin = Transform3::Of(GetTransform()).ToTransform2();
    PolygonCollider::ConvertToShapes(
        Object(), shapeOrigin, [this](const PolygonCollider& collider, PolygonShape shape) {
            shape.SetPhysicsProperties(collider.physicsMaterial.get());
            // The polygon is held by pointer, so its address stays the same when the list grows.
            // AddShapes hands that address to the shape handles.
            m_Shapes.push_back({std::make_unique<PolygonShape>(std::move(shape)), collider.layer});
        });
}

void Rigidbody::AddShapes() {
    RecollisionType recollisionType = RecollisionType::DistanceOnly;
    // Without the request, all shapes get DistanceOnly. With it, a body of mass 0 is treated like
    // a road piece and any other like a rigid body.
    if (requestFullRecollision)
        recollisionType = _mass == 0.0f ? RecollisionType::Full_RoadSegment : RecollisionType::Full_Rigidbody;
    for (const OwnShape& own : m_Shapes) {
        ShapeHandle handle;
        handle.shape = own.polygon.get();
        handle.layer = own.layer;
        handle.recollisionType = recollisionType;
        handle.entity = this;
        const ShapeHandleIndex index = world->collide->AddShapeHandle(handle);
        // A shape that got no valid index is left out, so later loops may use each entry without a
        // check.
        if (index.isValid()) _shapeHandleIndices.push_back(index);
    }
}

// The inertia is the mass times a factor that follows from the shapes. About another point than the centre of
// the shapes, the inertia is larger by the mass times the squared distance.
void Rigidbody::InitMotion() {
    std::vector<const Shape*> shapes;
    for (const OwnShape& own : m_Shapes) shapes.push_back(own.polygon.get());
    const InertiaInfo info = InertiaComputer::ComputeInfoFromShapes(shapes);
    Vec2 com = info.com;
    float inertiaFactor = info.inertiaFactorAroundCom;
    if (const CenterOfMassModifier* modifier = Object().GetBelow<CenterOfMassModifier>()) {
        const Transform2 shapeOrigin = Transform3::Of(GetTransform()).ToTransform2();
        // The modifier stands in the scene, and its position is brought into the frame of the
        // shapes, in which info.com is given too.
        com = shapeOrigin.InvMul(Vec2(modifier->GetTransform().Position()));
        if (world->settings.updateInertiaWithCenterOfMassModifier)
            inertiaFactor += DistanceSqr(com, info.com);
    }

    // The simulation knows only the angle in the plane. Any other tilt of the object is dropped.
    const float degrees = GetTransform().Angle();
    const Quaternion rotation = Quaternion::AboutZ(degrees);
    GetTransform().SetRotation(rotation);
    const Vector3 position = GetTransform().Position() - world->GetTransform().Position();

    // This drops the velocities and any mass set during an earlier stay in a world. The body
    // starts again from _mass.
    m_StateOutsideWorld = {};
    Kelo::Physics::Solver::Motion& motion = m_StateOutsideWorld.motion;
    motion.invMass = _mass > 0.0f ? 1.0f / _mass : 0.0f;
    inertiaFactor *= inertiaMultiplierDebug;
    // With a mass of 4 and a factor of 0.5, the inertia is 2 and its inverse 0.5. A factor near
    // zero gives 0 instead of a division by it, and the body cannot be turned by impulses.
    motion.invInertia = inertiaFactor > Zv::Mathf::MinDenominator ? motion.invMass / inertiaFactor : 0.0f;
    motion.com = Vec2(position) + Vec2(rotation * Vector3(com.x, com.y));
    motion.angle = degrees * engine::DegreesToRadians;
    m_StateOutsideWorld.oldCom = motion.com;
    m_StateOutsideWorld.oldAngle = motion.angle;
    // This is the centre of mass seen from the other side: if it lies at (1, 0) in the object's
    // frame, the offset is (-1, 0), whatever the angle. Taking position.z away from itself keeps
    // depth out of it.
    m_StateOutsideWorld.comTbody =
        Vec2(rotation.Inverse() * (position - Vector3(motion.com.x, motion.com.y, position.z)));
    m_Depth = position.z;
    // The cached pose is computed from the motion and the offset, so it comes after both.
    m_StateOutsideWorld.CacheTransform2();
}

void Rigidbody::DestroySimulationBody() {
    // The copy must be made while the index is still valid, because state() reads the world's
    // array through it.
    m_StateOutsideWorld = state();
    // The highest index goes first, because a removal may move the last shape into the gap.
    std::sort(_shapeHandleIndices.begin(), _shapeHandleIndices.end(), std::greater<int16_t>());
    // The list is emptied before the removals, so an UpdateShapeHandleIndex that comes during them
    // finds nothing to change.
    const std::vector<ShapeHandleIndex> leaving = std::exchange(_shapeHandleIndices, {});
    if (world && world->collide)
        for (ShapeHandleIndex shape : leaving) world->collide->RemoveShapeHandle(shape);
    collisionListeners.clear();
}

// Undoes the steps of InitMotion: it turns the offset into the scene, adds it to the centre of
// mass, and puts back the depth and the position of the world's object.
Transform3 Rigidbody::TransformAt(Vec2 com, float angle) const {
    const Quaternion rotation = Quaternion::AboutZ(angle * engine::RadiansToDegrees);
    const Vec2 offset = state().comTbody;
    const Vector3 origin = world ? world->GetTransform().Position() : Vector3();
    return {Vector3(com.x, com.y, m_Depth) + origin + rotation * Vector3(offset.x, offset.y), rotation};
}

Transform3 Rigidbody::interpolatedTransform() const {
    const RigidbodyState& own = state();
    const float fraction = world ? world->currentFractionOfFixedFrame() : 1.0f;
    // Plain interpolation is enough for the angle because it is not wrapped: from 350 to 370
    // degrees, the halfway angle is 360.
    return TransformAt(LerpUnclamped(own.oldCom, own.motion.com, fraction),
                       own.oldAngle + (own.motion.angle - own.oldAngle) * fraction);
}

Transform3 Rigidbody::discreteTransform() const {
    return TransformAt(motion().com, motion().angle);
}

void Rigidbody::PostFixedUpdate_Manual() {
    if (!isAddedToWorld()) return;
    // A NaN in either coordinate makes the squared length NaN, so one test covers both. The object
    // is destroyed before such a pose can reach its transform.
    if (std::isnan(motion().com.sqrMagnitude())) {
        engine::LogWarning("Rigidbody exploded to infinity: " + Object().name);
        return Object().Destroy();
    }
    const Transform3 pose = discreteTransform();
    engine::Transform& transform = GetTransform();
    transform.SetPositionAndRotation(pose.position, pose.rotation);
    const Vector3 scale = transform.LocalScale();
    // The sign is set from the absolute value, so calling this after each step does not flip the
    // object back and forth.
    const float scaleX = flipScaleX ? -std::abs(scale.x) : std::abs(scale.x);
    if (scaleX != scale.x) transform.SetLocalScale({scaleX, scale.y, scale.z});
    // This comes last, so that the changes made here do not count as a move of the object.
    transform.ClearChanged();
}

float Rigidbody::mass() const {
    const float invMass = motion().invMass;
    return invMass == 0.0f ? 0.0f : 1.0f / invMass;
}

// Changes only the current inverse mass. The inertia stays as it is, and so does _mass, which
// applies when the body next joins a world.
void Rigidbody::SetMass(float mass) {
    motion().invMass = mass > 0.0f ? 1.0f / mass : 0.0f;
}

float Rigidbody::inertia() const {
    const float invInertia = motion().invInertia;
    return invInertia == 0.0f ? 0.0f : 1.0f / invInertia;
}

void Rigidbody::SetInertia(float inertia) {
    motion().invInertia = inertia > 0.0f ? 1.0f / inertia : 0.0f;
}

float Rigidbody::DeltaTimeForVelocity() const {
    return world ? world->settings._deltaTimeForVelocity() : 0.0f;
}

engine::Vector2 Rigidbody::linearVelocity() const {
    return world ? motion().linVel / DeltaTimeForVelocity() : Vec2::zero;
}

void Rigidbody::SetLinearVelocity(engine::Vector2 velocity) {
    // With a delta time of 0.02, a velocity of 5 m/s is stored as 0.1. Outside a world the delta
    // time is 0, so the velocity becomes 0.
    motion().linVel = Vec2(velocity) * DeltaTimeForVelocity();
}

float Rigidbody::angularVelocityDeg() const {
    return world ? motion().angVel / DeltaTimeForVelocity() * engine::RadiansToDegrees : 0.0f;
}

void Rigidbody::SetAngularVelocityDeg(float velocity) {
    motion().angVel = DeltaTimeForVelocity() * velocity * engine::DegreesToRadians;
}

int16_t Rigidbody::collisionGroup() const {
    // The topmost parent gives the group: if the chassis has index 3, it and its wheels are in
    // group 13. The loop ends at a body without a parent, so parents must not form a ring.
    const Rigidbody* body = this;
    while (body->_collisionGroupParent) body = body->_collisionGroupParent;
    return body->motion().invMass != 0.0f ? body->worldIdx + _rigidbodyCollisionGroupStartIndex
                                          : static_cast<int16_t>(CollisionGroup::Fixed);
}

// The handles hold a copy of the group. It has to be applied again when the index, the parent or
// the ability to move changes.
void Rigidbody::ApplyCollisionGroup() {
    for (ShapeHandleIndex shape : _shapeHandleIndices) shape.Get().collisionGroup = collisionGroup();
}

}  // namespace KeloPhysics
