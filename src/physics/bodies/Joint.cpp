/*
 * Ties a joint to its bodies and converts its anchors between body frames, world and solver.
 * Enabled and Disabled keep the registry up to date, while SetWorldAndIndex gives the joint the
 * index under which state() finds its record. CalcPivots reads both anchors, so
 * CalcConnectedAnchor has to run first if one of them is to be derived.
 */
#include "physics/bodies/Joint.h"

#include "engine/content/FieldValues.h"
#include "engine/core/Assert.h"
#include "foundation/Registry.h"
#include "physics/bodies/Rigidbody.h"
#include "physics/joints/WheelJointState.h"
#include "physics/math/Vec2Fields.h"
#include "physics/world/World.h"

namespace KeloPhysics {

using Kelo::Math::Vec2;

FIELDS_OF_DERIVED(Joint, LoggingWorldObject, connectedBody, autoConfigureConnectedAnchor,
                  autoConfigureThisAnchor, anchor, connectedAnchor)

void Joint::Created() {
    LoggingWorldObject::Created();
    m_Body = Object().GetInParents<Rigidbody>();
}

void Joint::Enabled() {
    LoggingWorldObject::Enabled();
    Common::Base2::Registry<Joint>::Add(this);
}

void Joint::Disabled() {
    LoggingWorldObject::Disabled();
    Common::Base2::Registry<Joint>::Remove(this);
}

void Joint::SetWorldAndIndex(World* newWorld, int index) {
    world = newWorld;
    worldIdx = static_cast<int16_t>(index);
}

WheelJointState& Joint::state() const {
    ASSERT(isAddedToWorld());
    return world->jointStates[worldIdx];
}

// Goes by way of world coordinates. With unrotated bodies at (1, 0) and (4, 0), the anchor (2, 0)
// lies at (3, 0) in the world and gives the connected anchor (-1, 0). The transforms must be
// cached before t2 is read.
void Joint::CalcConnectedAnchor(bool reverse) {
    ASSERT(body0);
    RigidbodyState& own = body0->state();
    RigidbodyState* other = body1 ? &body1->state() : nullptr;
    own.CacheTransform2();
    if (other) other->CacheTransform2();
    if (reverse) {
        anchor = own.t2.InvMul(other ? other->t2 * connectedAnchor : connectedAnchor);
    } else {
        const Vec2 inWorld = own.t2 * anchor;
        connectedAnchor = other ? other->t2.InvMul(inWorld) : inWorld;
    }
}

// The pivots depend on the centres of mass, so they have to be computed again when one of these
// moves within its body.
void Joint::CalcPivots() {
    ASSERT(body0);
    const auto toPivot = [](RigidbodyState& body, Vec2 point) {
        body.CacheTransform2();
        return body.motion.InverseTransformPoint(body.t2 * point);
    };
    state().pivot = toPivot(body0->state(), anchor);
    state().connectedPivot = body1 ? toPivot(body1->state(), connectedAnchor) : connectedAnchor;
}

void Joint::InitThisAnchor() {
    ASSERT(connectedBody);
    const engine::Vector3 inWorld =
        connectedBody->GetTransform().PointToWorld({connectedAnchor.x, connectedAnchor.y});
    anchor = Vec2(GetTransform().PointToLocal(inWorld));
}

}  // namespace KeloPhysics
