#pragma once

#include "physics/glue/listeners/StepListener.h"
#include "physics/world/ICollisionListener.h"

namespace Kelo::Physics {

// Passes the contacts of all bodies that can move to the collision listener on its object: the hub, or a
// single one.
class CollisionRelay : public KeloPhysics::StepListener, public KeloPhysics::ICollisionListener {
    FIELDS(CollisionRelay)
    void Disabled() override;
    void AfterBroadphase(const KeloPhysics::OneAxisSweepAndPrune&) override;

    void OnKeloCollisionEnter(CollisionEvent& e) override;
    void OnKeloCollisionStay(CollisionEvent& e) override;
    void OnKeloCollisionExit(ShapeHandleIndex a, ShapeHandleIndex b, ReceivingHandle receivingHandle,
                             CollisionCache& cache) override;
    void VerifyReset() override {}

  private:
    ICollisionListener* Target() const;
};

}  // namespace Kelo::Physics
