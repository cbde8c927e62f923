#pragma once

#include <cstdint>

#include "foundation/Vec2Short.h"
#include "physics/bodies/ShapeHandle.h"

namespace Kelo::Physics {

// The side of a contact that a listener belongs to.
enum class ReceivingHandle : uint8_t { A = 0, B = 1 };

struct ContactPointInfo {
    Kelo::Math::Vec2 position;
    Kelo::Math::Vec2 normal;
    Kelo::Math::Vec2 relativePointVelocityBeforeCollision;
    Kelo::Math::Vec2 impulseApplied;
    float distance = 0.0f;
    // An impact that the solver has only begun to stop is reported in two steps: first how much of its
    // impulse is still to come, then the sum of both.
    float estimatedImpactImpulseMultiplier = 0.0f;
    Kelo::Math::Vec2 delayedImpactImpulse;
    bool isNewImpact = false;

    // How fast the surfaces slide over each other.
    float tangentVelocity() const;
};

// What the listeners of two bodies are told of a contact. It is valid during the call; the handles of the
// shapes are copies.
struct CollisionEvent {
    ShapeHandle a;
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

    // Of the body, node or edge behind a shape: 0 for A, 1 for B.
    engine::Component* GetSceneComponent(int idx) const;
    ContactPointInfo& GetPoint(int idx) { return idx != 0 ? point1 : point0; }

    Kelo::Math::Vec2 avgPosition() const;
    float avgTangentVelocity() const;
    float sumNormalImpulsesApplied() const;

    // Names a contact as its receiver sees it: the own shape first.
    Common::Math::Vec2Short GetContactID() const { return GetContactID(idxA, idxB, receivingHandle); }
    static Common::Math::Vec2Short GetContactID(ShapeHandleIndex a, ShapeHandleIndex b,
                                                ReceivingHandle receivingHandle);
};

}  // namespace Kelo::Physics
