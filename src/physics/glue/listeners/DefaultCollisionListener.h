#pragma once

#include "engine/scene/Component.h"
#include "physics/world/ICollisionListener.h"

namespace engine {
class ParticleSystem;
}
namespace KeloPhysics {
class Rigidbody;
}

namespace Kelo::Physics::Scene {

// Shows smoke where the body on this component's object touches something, and sparks where it hits
// something. No scene contains it at present.
class DefaultCollisionListener : public engine::Component, public KeloPhysics::ICollisionListener {
    FIELDS(DefaultCollisionListener)
    bool useEmitters = false;
    // Bodies may share these: each makes a copy when it starts.
    engine::Ref<engine::ParticleSystem> smokeEmitter;
    engine::Ref<engine::ParticleSystem> sparksEmitter;
    float accumulatedImpulse = 0.0f;  // since the last frame

    void Created() override;
    void Enabled() override;
    void Started() override;
    void Update() override;
    void Disabled() override;

    void OnKeloCollisionEnter(CollisionEvent& e) override { ShowContact(e); }
    void OnKeloCollisionStay(CollisionEvent& e) override { ShowContact(e); }
    void OnKeloCollisionExit(ShapeHandleIndex a, ShapeHandleIndex b, ReceivingHandle receivingHandle,
                             CollisionCache& cache) override;
    void VerifyReset() override {}

  private:
    void ShowContact(CollisionEvent& e);

    engine::Ref<KeloPhysics::Rigidbody> m_Body;
    bool m_ReceivedCallbacks = false;
    bool m_IsPlaying = true;
    float m_TimeSinceLastImpact = 0.0f;
};

}  // namespace Kelo::Physics::Scene
