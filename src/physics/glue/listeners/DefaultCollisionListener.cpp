/*
 * Collects contact callbacks between frames and turns them into particle effects. ShowContact
 * treats a new and a lasting contact alike: it moves the smoke, may start the sparks and sets a
 * flag. Update then switches the smoke by that flag, stops sparks whose time is over, and clears
 * the flag and the impulse sum for the next frame. Callbacks arrive through the body's list, which
 * holds this listener only while it is enabled.
 */
#include "physics/glue/listeners/DefaultCollisionListener.h"

#include "engine/content/FieldValues.h"
#include "engine/core/Time.h"
#include "engine/render/ParticleSystem.h"
#include "physics/bodies/Rigidbody.h"
#include "physics/collision/CollisionEvent.h"
#include "physics/world/World.h"

namespace Kelo::Physics::Scene {

using engine::ParticleSystem;
using engine::SceneObject;
using Math::Vec2;

FIELDS_OF(DefaultCollisionListener, useEmitters, smokeEmitter, sparksEmitter)

namespace {

constexpr float SparksDuration = 0.5f;

ParticleSystem* CopyOf(const ParticleSystem* emitter) {
    if (!emitter) return nullptr;
    return SceneObject::Copy(emitter->Object(), emitter->Object().Parent()).Get<ParticleSystem>();
}

void MoveTo(ParticleSystem& emitter, Vec2 position) {
    const KeloPhysics::World* world = KeloPhysics::World::instance();
    const engine::Vector3 point(position.x, position.y);
    emitter.GetTransform().SetPosition(world ? world->GetTransform().PointToWorld(point) : point);
}

}  // namespace

void DefaultCollisionListener::Created() {
    m_Body = Object().Get<KeloPhysics::Rigidbody>();
}

void DefaultCollisionListener::Enabled() {
    if (m_Body) m_Body->collisionListeners.push_back(this);
}

void DefaultCollisionListener::Disabled() {
    if (m_Body) std::erase(m_Body->collisionListeners, this);
}

void DefaultCollisionListener::Started() {
    // Without useEmitters both fields become null, and the later tests for null then switch off
    // the effects.
    smokeEmitter = useEmitters ? CopyOf(smokeEmitter) : nullptr;
    sparksEmitter = useEmitters ? CopyOf(sparksEmitter) : nullptr;
}

void DefaultCollisionListener::ShowContact(CollisionEvent& e) {
    if (smokeEmitter) MoveTo(*smokeEmitter, e.avgPosition());
    // Sparks need a new contact with speed against the normal. With the normal (0, 1), a velocity
    // of (0, -2) gives -2 and counts, while sliding along x gives 0 and doesn't.
    const bool isImpact =
        e.point0.isNewImpact && Dot(e.relativeLinearVelocityBeforeCollision, e.point0.normal) < -0.01f;
    if (sparksEmitter && isImpact) {
        m_TimeSinceLastImpact = 0.0f;
        MoveTo(*sparksEmitter, e.point0.position);
        sparksEmitter->Play();
    }
    m_ReceivedCallbacks = true;
    accumulatedImpulse += e.sumNormalImpulsesApplied();
}

// Nothing to do here: once no more callbacks come, the flag stays unset and Update stops the
// smoke.
void DefaultCollisionListener::OnKeloCollisionExit(ShapeHandleIndex, ShapeHandleIndex, ReceivingHandle,
                                                   CollisionCache&) {}

void DefaultCollisionListener::Update() {
    m_TimeSinceLastImpact += engine::Time::FrameTime();
    // m_IsPlaying starts as true, so a first frame without contact stops a copy that may already
    // be playing. After that, Play and Stop are called only on a change.
    if (smokeEmitter && m_ReceivedCallbacks != m_IsPlaying) {
        m_IsPlaying = m_ReceivedCallbacks;
        m_IsPlaying ? smokeEmitter->Play() : smokeEmitter->Stop();
    }
    // Each impact sets the time back to 0, so the sparks last until half a second after the latest
    // one.
    if (sparksEmitter && m_TimeSinceLastImpact > SparksDuration) sparksEmitter->Stop();
    m_ReceivedCallbacks = false;
    accumulatedImpulse = 0.0f;
}

}  // namespace Kelo::Physics::Scene
