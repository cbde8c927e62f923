#pragma once

#include "engine/scene/Component.h"
#include "physics/world/ICollisionListener.h"

namespace KeloPhysics {
class Rigidbody;
}

// A debugging aid: places a marker wherever the rigid body on the same object is hit. No scene contains it at
// present.
class AudioCollisionListener : public engine::Component, public KeloPhysics::ICollisionListener {
    FIELDS(AudioCollisionListener)
    bool Debug = false;  // markers are placed only if true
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
