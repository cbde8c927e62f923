#pragma once

#include "physics/glue/listeners/StepListener.h"
#include "physics/world/ICollisionListener.h"

namespace Kelo::Physics {

// Passes the contacts of all movable bodies to the other collision listener on the same object, for example
// to an UberCollisionListener.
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
