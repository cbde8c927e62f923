/*
 * Turns a collision event, which names its shapes A and B, into a record from the receiver's side;
 * the points stay empty until SetNormal fills them.
 */
#include "physics/glue/listeners/ContactData.h"

#include "engine/scene/SceneObject.h"
#include "physics/collision/CollisionEvent.h"

namespace KeloPhysics {

using Kelo::Physics::ReceivingHandle;
using Kelo::Physics::ShapeHandle;

ContactData ContactData::CreateFromEvent(const Kelo::Physics::CollisionEvent& e) {
    const bool isA = e.receivingHandle == ReceivingHandle::A;
    const ShapeHandle& receiver = isA ? e.a : e.b;
    const ShapeHandle& other = isA ? e.b : e.a;
    ContactData data;
    data.receivingObject = receiver.GetSceneObject();
    data.otherObject = other.GetSceneObject();
    data.receivingLayer = receiver.layer;
    data.otherLayer = other.layer;
    // For receiver B, SetNormal turns an event normal of (0, 1) into (0, -1), which then points
    // away from B.
    data.normalSign = isA ? 1.0f : -1.0f;
    return data;
}

}  // namespace KeloPhysics
