/*
 * Works out summary values for listeners from the raw points of a contact event. numPoints decides
 * which points count, so an event without points gives zeros.
 */
#include "physics/collision/CollisionEvent.h"

#include <cmath>

namespace Kelo::Physics {

using Kelo::Math::Vec2;

float ContactPointInfo::tangentVelocity() const {
    return std::fabs(Dot(normal.rotated90(), relativePointVelocityBeforeCollision));
}

engine::Component* CollisionEvent::GetSceneComponent(int idx) const {
    if (idx == 0) return a.GetSceneComponent();
    return idx == 1 ? b.GetSceneComponent() : nullptr;
}

Vec2 CollisionEvent::avgPosition() const {
    if (numPoints == 0) return {};
    return numPoints == 1 ? point0.position : (point0.position + point1.position) * 0.5f;
}

float CollisionEvent::avgTangentVelocity() const {
    if (numPoints == 0) return 0.0f;
    // Averages speeds, not signed velocities: points that slide at 3 and -1 along the tangent give
    // 2, not 1.
    return numPoints == 1 ? point0.tangentVelocity()
                          : (point0.tangentVelocity() + point1.tangentVelocity()) * 0.5f;
}

float CollisionEvent::sumNormalImpulsesApplied() const {
    float sum = 0.0f;
    // The dot product keeps the part along the normal, so friction doesn't count.
    if (numPoints > 0) sum += Dot(point0.normal, point0.impulseApplied);
    if (numPoints > 1) sum += Dot(point1.normal, point1.impulseApplied);
    return sum;
}

Common::Math::Vec2Short CollisionEvent::GetContactID(ShapeHandleIndex a, ShapeHandleIndex b,
                                                     ReceivingHandle receivingHandle) {
    // With shapes 3 and 7, receiver A gets (3, 7) and receiver B gets (7, 3).
    if (receivingHandle == ReceivingHandle::A) return {a.index, b.index};
    return {b.index, a.index};
}

}  // namespace Kelo::Physics
