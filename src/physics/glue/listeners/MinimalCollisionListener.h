#pragma once

#include "engine/scene/Component.h"
#include "physics/world/ICollisionListener.h"

namespace KeloPhysics {

// Logs every contact that UberCollisionListener reports. For developers; no scene contains it at present.
class MinimalCollisionListener : public engine::Component, public ICollisionListener {
    FIELDS(MinimalCollisionListener)
    void Enabled() override;
    void Disabled() override;

    void OnKeloCollisionEnter(Kelo::Physics::CollisionEvent& e) override;
    void OnKeloCollisionStay(Kelo::Physics::CollisionEvent& e) override;
    void OnKeloCollisionExit(Kelo::Physics::ShapeHandleIndex a, Kelo::Physics::ShapeHandleIndex b,
                             Kelo::Physics::ReceivingHandle receivingHandle,
                             Kelo::Physics::CollisionCache& cache) override;
    void VerifyReset() override {}
};

}  // namespace KeloPhysics
