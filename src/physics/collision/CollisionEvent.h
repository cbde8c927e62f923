#pragma once

#include <cstdint>

#include "foundation/Vec2Short.h"
#include "physics/bodies/ShapeHandle.h"

namespace Kelo::Physics {

// Which of the two shapes of a contact belongs to the body that is told of it.
enum class ReceivingHandle : uint8_t { A = 0, B = 1 };

// One contact point, as listeners are told of it. Positions are those in the physics world, velocities are in
// metres per second, and impulses are masses times such velocities.
struct ContactPointInfo {
    Kelo::Math::Vec2 position;
    Kelo::Math::Vec2 normal;                                // from shape A to shape B
    Kelo::Math::Vec2 relativePointVelocityBeforeCollision;  // of B against A
    Kelo::Math::Vec2 impulseApplied;                        // to B, in the whole step
    float distance = 0.0f;  // between the surfaces, negative when they overlap
    // When a fast body nears a surface, the solver slows it in one step and stops it in the next. The first
    // step then reports by how much its impulse has to be multiplied to guess that of the whole impact, and
    // the second one reports the impulses of both.
    float estimatedImpactImpulseMultiplier = 0.0f;
    Kelo::Math::Vec2 delayedImpactImpulse;
    bool isNewImpact = false;

    // How fast the surfaces slid over each other before the contact acted.
    float tangentVelocity() const;
};

// What the listeners of two bodies are told of a contact. The event may only be used during the call.
struct CollisionEvent {
    ShapeHandle a;  // copies, made when the contact was found
    ShapeHandle b;
    ShapeHandleIndex idxA;
    ShapeHandleIndex idxB;
    bool isReversed = false;  // A has the larger index
    int numPoints = 0;
    ReceivingHandle receivingHandle = ReceivingHandle::A;
    ContactPointInfo point0;
    ContactPointInfo point1;
    Kelo::Math::Vec2 relativeLinearVelocityBeforeCollision;
    float relativeAngularVelocityBeforeCollisionInDeg = 0.0f;
    int collisionInfoIdx_debug = 0;

    // The scene's body, node or edge to which a shape belongs, or null. The index is 0 for A and 1 for B.
    engine::Component* GetSceneComponent(int idx) const;
    ContactPointInfo& GetPoint(int idx) { return idx != 0 ? point1 : point0; }

    Kelo::Math::Vec2 avgPosition() const;
    float avgTangentVelocity() const;
    float sumNormalImpulsesApplied() const;

    // Identifies the contact for its receiver: the index of the receiver's shape, then that of the other one.
    Common::Math::Vec2Short GetContactID() const { return GetContactID(idxA, idxB, receivingHandle); }
    static Common::Math::Vec2Short GetContactID(ShapeHandleIndex a, ShapeHandleIndex b,
                                                ReceivingHandle receivingHandle);
};

}  // namespace Kelo::Physics
