#pragma once

#include <vector>

#include "foundation/scene/SingletonBehaviour.h"
#include "physics/world/ICollisionListener.h"

namespace KeloPhysics {

// Passes on what it hears to any number of listeners, in their order. So a listener only has to register
// here, and not with every body.
class UberCollisionListener : public Common::Class::SingletonBehaviour<UberCollisionListener>,
                              public ICollisionListener {
    FIELDS(UberCollisionListener)
    static inline bool enableVisualization = false;  // let listeners for developers show what they hear
    std::vector<ICollisionListener*> listeners;

    // Do nothing if the scene has no such component.
    static void Register(ICollisionListener& listener);
    static void Unregister(ICollisionListener& listener);

    void OnKeloCollisionEnter(Kelo::Physics::CollisionEvent& e) override;
    void OnKeloCollisionStay(Kelo::Physics::CollisionEvent& e) override;
    void OnKeloCollisionExit(Kelo::Physics::ShapeHandleIndex a, Kelo::Physics::ShapeHandleIndex b,
                             Kelo::Physics::ReceivingHandle receivingHandle,
                             Kelo::Physics::CollisionCache& cache) override;
    void VerifyReset() override;
};

}  // namespace KeloPhysics
