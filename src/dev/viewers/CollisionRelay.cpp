/*
 * Adds itself to the collision listeners of movable bodies and hands their enter, stay and exit
 * calls on to another listener on its own object. The lists are brought up to date after each
 * broadphase, so bodies that join the world later are included, and disabling removes the relay
 * from them again.
 */
#include "dev/viewers/CollisionRelay.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/scene/SceneObject.h"
#include "physics/bodies/Rigidbody.h"
#include "physics/world/World.h"

namespace Kelo::Physics {

FIELDS_OF(CollisionRelay)

void CollisionRelay::Disabled() {
    StepListener::Disabled();
    // Goes through all bodies, not just the movable ones, because a body may have become fixed
    // since the relay was added to it.
    if (const KeloPhysics::World* world = KeloPhysics::World::instance())
        for (const auto& body : world->bodies)
            std::erase(body->collisionListeners, static_cast<ICollisionListener*>(this));
}

// By now all bodies of this step have been added, and their contacts haven't been computed yet.
void CollisionRelay::AfterBroadphase(const KeloPhysics::OneAxisSweepAndPrune&) {
    for (const auto& body : KeloPhysics::World::instance()->bodies)
        if (body->motion().CanMove() &&
            std::ranges::count(body->collisionListeners, static_cast<ICollisionListener*>(this)) == 0)
            body->collisionListeners.push_back(this);
}

// Takes the first listener in component order. The relay is a listener itself and has to be left
// out, or it would call itself without end. With no other listener the result is null and the
// callers drop the event.
KeloPhysics::ICollisionListener* CollisionRelay::Target() const {
    for (engine::Component* component : Object().Components())
        if (auto* listener = dynamic_cast<ICollisionListener*>(component); listener && component != this)
            return listener;
    return nullptr;
}

void CollisionRelay::OnKeloCollisionEnter(CollisionEvent& e) {
    if (ICollisionListener* target = Target()) target->OnKeloCollisionEnter(e);
}

void CollisionRelay::OnKeloCollisionStay(CollisionEvent& e) {
    if (ICollisionListener* target = Target()) target->OnKeloCollisionStay(e);
}

void CollisionRelay::OnKeloCollisionExit(ShapeHandleIndex a, ShapeHandleIndex b,
                                         ReceivingHandle receivingHandle, CollisionCache& cache) {
    if (ICollisionListener* target = Target()) target->OnKeloCollisionExit(a, b, receivingHandle, cache);
}

}  // namespace Kelo::Physics
