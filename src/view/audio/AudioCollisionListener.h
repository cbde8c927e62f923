#pragma once

#include "engine/scene/Component.h"
#include "physics/world/ICollisionListener.h"

namespace KeloPhysics {
class Rigidbody;
}

// For finding out where the body beside it is hit: it drops a marker at each impact.
class AudioCollisionListener : public engine::Component, public KeloPhysics::ICollisionListener {
    FIELDS(AudioCollisionListener)
    bool Debug = false;  // without it nothing is marked
    float impactVelocityThreshold = 0.3f;
    engine::Ref<engine::SceneObject> impactMarkerTemplate;

    void Created() override;
    void Enabled() override;
    void Disabled() override;

    void OnKeloCollisionEnter(Kelo::Physics::CollisionEvent& e) override { MarkImpacts(e); }
    void OnKeloCollisionStay(Kelo::Physics::CollisionEvent& e) override { MarkImpacts(e); }
    void OnKeloCollisionExit(Kelo::Physics::ShapeHandleIndex, Kelo::Physics::ShapeHandleIndex,
                             Kelo::Physics::ReceivingHandle, Kelo::Physics::CollisionCache&) override;
    void VerifyReset() override {}

  private:
    void MarkImpacts(Kelo::Physics::CollisionEvent& e) const;

    engine::Ref<KeloPhysics::Rigidbody> m_Body;
};
