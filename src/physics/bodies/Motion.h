#pragma once

#include <cstdint>
#include <span>

#include "physics/solver/SolverNode.h"

namespace Kelo::Physics {
class NodeHandle;
}

namespace Kelo::Physics::Solver {

// Where a rigid thing is and how it moves. Contacts and joints act on motions only. Rigid bodies have a
// motion of their own. A road piece that may be touched counts as a rigid rod, whose motion follows from its
// two nodes (SegmentMotionRef). And a joint of the bridge gets a temporary motion while one of its contacts
// is solved.
//
// Velocities are what changes in one integration; SolverNode.h says why.
struct Motion {
    Vec2 com;  // the centre of mass, in the world
    Vec2 linVel;
    float angle = 0.0f;  // radians, not wrapped
    float angVel = 0.0f;
    float invMass = 0.0f;
    float invInertia = 0.0f;
    int32_t segment = -1;  // for a road piece, the index of its SegmentMotionRef in the world's array

    static Motion ComputeFromNode(const SolverNode& node, float nodeToMotionVelocityMultiplier) {
        Motion motion;
        motion.com = node.pos;
        motion.linVel = node.vel * nodeToMotionVelocityMultiplier;
        motion.invMass = node.invMass;
        return motion;
    }

    // The motion of several nodes as if they were one rigid body, with their mass, their momentum and their
    // angular momentum. A fixed node among them is the pivot about which the rest turns, and two fixed nodes
    // leave the body no freedom. With pointMassesHaveInertia, nodes count as discs of the given radii, which
    // are harder to turn than points.
    static Motion ComputeFromPointMasses2D(std::span<const NodeHandle* const> nodes,
                                           std::span<const float> nodeRadius, float rbAngleDeg,
                                           bool pointMassesHaveInertia);

    // A road piece that hangs on a fixed joint has no inverse mass, but can still be turned.
    bool CanMove() const { return invMass != 0.0f || invInertia != 0.0f; }
    void SetZeroVelocity() {
        linVel = Vec2::zero;
        angVel = 0.0f;
    }
    Vec2 GetPointVelocity(Vec2 pointInWorld) const {
        return {linVel.x - angVel * (pointInWorld.y - com.y), linVel.y + angVel * (pointInWorld.x - com.x)};
    }
    void ApplyImpulse(Vec2 point, Vec2 impulse) {
        linVel += impulse * invMass;
        angVel += invInertia * ((point.x - com.x) * impulse.y - (point.y - com.y) * impulse.x);
    }
    void ApplyAngularImpulse(float angularImpulse) { angVel += invInertia * angularImpulse; }

    Vec2 TransformPoint(Vec2 point) const;
    Vec2 InverseTransformPoint(Vec2 point) const;
    Vec2 TransformDirection(Vec2 direction) const;
    Vec2 InverseTransformDirection(Vec2 direction) const;

    friend bool operator==(const Motion&, const Motion&) = default;
};

}  // namespace Kelo::Physics::Solver
