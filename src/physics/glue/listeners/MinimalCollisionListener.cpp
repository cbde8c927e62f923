/*
 * Logs collision callbacks with the names of the two scene objects, the receiver first. It gets
 * them by registering with UberCollisionListener while it is enabled, and doesn't enter itself
 * into the list of a body.
 */
#include "physics/glue/listeners/MinimalCollisionListener.h"

#include "engine/content/FieldValues.h"
#include "engine/core/Log.h"
#include "physics/collision/CollisionEvent.h"
#include "physics/glue/listeners/UberCollisionListener.h"

namespace KeloPhysics {

using Kelo::Physics::CollisionEvent;
using Kelo::Physics::ReceivingHandle;
using Kelo::Physics::ShapeHandle;

FIELDS_OF(MinimalCollisionListener)

namespace {

std::string NameOf(const ShapeHandle& shape) {
    const engine::SceneObject* object = shape.GetSceneObject();
    // A shape may have no scene object, and then there is no name to read.
    return object ? object->name : "(internal)";
}

void Log(std::string_view what, const ShapeHandle& a, const ShapeHandle& b, ReceivingHandle receivingHandle) {
    // With "Car" as A and "Road" as B, an event received by B is logged as "Road and Car".
    const bool isA = receivingHandle == ReceivingHandle::A;
    engine::LogInfo("Collision " + std::string(what) + ": " + NameOf(isA ? a : b) + " and " +
                    NameOf(isA ? b : a));
}

}  // namespace

void MinimalCollisionListener::Enabled() {
    UberCollisionListener::Register(*this);
}

void MinimalCollisionListener::Disabled() {
    UberCollisionListener::Unregister(*this);
}

void MinimalCollisionListener::OnKeloCollisionEnter(CollisionEvent& e) {
    Log("enter", e.a, e.b, e.receivingHandle);
}

void MinimalCollisionListener::OnKeloCollisionStay(CollisionEvent& e) {
    // Writes a line for each callback, so a contact that lasts can fill the log.
    Log("stay", e.a, e.b, e.receivingHandle);
}

void MinimalCollisionListener::OnKeloCollisionExit(Kelo::Physics::ShapeHandleIndex a,
                                                   Kelo::Physics::ShapeHandleIndex b,
                                                   ReceivingHandle receivingHandle,
                                                   Kelo::Physics::CollisionCache&) {
    // An exit brings indices instead of an event, so the shapes are looked up here. Both indices
    // still have to be valid at this time.
    Log("exit", a.Get(), b.Get(), receivingHandle);
}

}  // namespace KeloPhysics
