/*
 * Turns broadphase pairs into trigger callbacks. Nothing is remembered between calls, so a
 * callback can't tell whether something has just entered or was there before.
 */
#include "physics/collision/FastTriggerManager.h"

#include "foundation/Vec2Short.h"
#include "physics/bodies/NodeHandle.h"
#include "physics/bodies/Rigidbody.h"
#include "physics/collision/Collide.h"
#include "physics/collision/FastAabbTrigger.h"

namespace KeloPhysics {

using Common::Math::Vec2Short;
using Kelo::Physics::FastAabbTrigger;
using Kelo::Physics::NodeHandle;
using Kelo::Physics::ShapeHandle;
using Kelo::Physics::WorldObjectImpl;

void FastTriggerManager::DetectOverlaps(const WorldCollisionInput& input,
                                        const FastList<int32_t>& triggerAabbPairs) {
    for (int32_t key : triggerAabbPairs) {
        const Vec2Short pair = Vec2Short::FromKey(key);
        const ShapeHandle& a = input.shapeHandles[pair.x];
        const ShapeHandle& b = input.shapeHandles[pair.y];
        // Either side of a pair may be the trigger, so both are tested. If both are, neither
        // callback runs, because HandleOverlap ignores a handle of kind Trigger.
        if (a.isTrigger) HandleOverlap(static_cast<FastAabbTrigger&>(*a.entityHandle), b);
        if (b.isTrigger) HandleOverlap(static_cast<FastAabbTrigger&>(*b.entityHandle), a);
    }
}

void FastTriggerManager::HandleOverlap(FastAabbTrigger& trigger, const ShapeHandle& other) {
    // An entityHandle takes precedence over an entity, and only nodes are reported from it. A
    // shape with neither is ignored.
    if (other.entityHandle) {
        if (other.entityHandle->kind == WorldObjectImpl::Kind::Node)
            trigger.nodeOverlapCallback(static_cast<NodeHandle&>(*other.entityHandle));
    } else if (other.entity) {
        trigger.bodyOverlapCallback(static_cast<Rigidbody&>(*other.entity));
    }
}

}  // namespace KeloPhysics
