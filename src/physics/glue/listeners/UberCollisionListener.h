#pragma once

#include <vector>

#include "foundation/scene/SingletonBehaviour.h"
#include "physics/world/ICollisionListener.h"

namespace KeloPhysics {

// Passes the contacts that it is told of on to any number of listeners, in the order in which these
// registered. So a listener only has to register here, and not with every body.
class UberCollisionListener : public Common::Class::SingletonBehaviour<UberCollisionListener>,
                              public ICollisionListener {
    FIELDS(UberCollisionListener)
    static inline bool enableVisualization = false;  // lets listeners for developers show the contacts
    std::vector<ICollisionListener*> listeners;

    // Both do nothing if the scene has no UberCollisionListener.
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
