#pragma once

#include <vector>

#include "foundation/scene/SingletonBehaviour.h"
#include "physics/world/ICollisionListener.h"

namespace KeloPhysics {

// The scene's hub for collision listeners: whatever it is told, it tells all of them in order. The world
// tells it of every clear. Contacts reach it from the bodies that it is attached to.
class UberCollisionListener : public Common::Class::SingletonBehaviour<UberCollisionListener>,
                              public ICollisionListener {
    FIELDS(UberCollisionListener)
    static inline bool enableVisualization = false;  // the developer's listeners show what they hear
    std::vector<ICollisionListener*> listeners;

    // For a listener that comes or goes; without a hub nothing happens.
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
