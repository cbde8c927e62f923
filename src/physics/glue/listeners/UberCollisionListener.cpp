/*
 * Fans each contact event out to the registered listeners. All of them get the same event object,
 * so what one changes in it the later ones see. The loops run over the list itself, so a listener
 * must not register or unregister from inside these calls, and as the list holds plain pointers,
 * it must unregister before it is destroyed.
 */
#include "physics/glue/listeners/UberCollisionListener.h"

#include "engine/content/FieldValues.h"
#include "physics/bodies/ShapeHandle.h"

namespace KeloPhysics {

FIELDS_OF(UberCollisionListener)

void UberCollisionListener::Register(ICollisionListener& listener) {
    // A listener that registers twice is called twice per event; one Unregister removes both
    // entries.
    if (UberCollisionListener* hub = instance()) hub->listeners.push_back(&listener);
}

void UberCollisionListener::Unregister(ICollisionListener& listener) {
    if (UberCollisionListener* hub = instance()) std::erase(hub->listeners, &listener);
}

void UberCollisionListener::OnKeloCollisionEnter(Kelo::Physics::CollisionEvent& e) {
    for (ICollisionListener* listener : listeners) listener->OnKeloCollisionEnter(e);
}

void UberCollisionListener::OnKeloCollisionStay(Kelo::Physics::CollisionEvent& e) {
    for (ICollisionListener* listener : listeners) listener->OnKeloCollisionStay(e);
}

void UberCollisionListener::OnKeloCollisionExit(Kelo::Physics::ShapeHandleIndex a,
                                                Kelo::Physics::ShapeHandleIndex b,
                                                Kelo::Physics::ReceivingHandle receivingHandle,
                                                Kelo::Physics::CollisionCache& cache) {
    for (ICollisionListener* listener : listeners)
        listener->OnKeloCollisionExit(a, b, receivingHandle, cache);
}

void UberCollisionListener::VerifyReset() {
    for (ICollisionListener* listener : listeners) listener->VerifyReset();
}

}  // namespace KeloPhysics
