#pragma once

#include <cstdint>
#include <span>

#include "physics/solver/SolverNode.h"

namespace Kelo::Physics {
class NodeHandle;
}

namespace Kelo::Physics::Solver {

// The state that contacts and joints act on. Rigid bodies have one; an edge that collides is treated as a
// rigid rod and gets one from its two nodes; a node in a contact becomes one for the moment. Velocities are
// what changes in one integration.
struct Motion {
    Vec2 com;
    Vec2 linVel;
    float angle = 0.0f;  // radians, not wrapped
    float angVel = 0.0f;
    float invMass = 0.0f;
    float invInertia = 0.0f;
    int32_t segment = -1;  // of an edge: its SegmentMotionRef in the world's array

    static Motion ComputeFromNode(const SolverNode& node, float nodeToMotionVelocityMultiplier) {
        Motion motion;
        motion.com = node.pos;
        motion.linVel = node.vel * nodeToMotionVelocityMultiplier;
        motion.invMass = node.invMass;
        return motion;
    }

    // Of nodes that move as one rigid cluster, each with the radius given for it. Kinematic nodes lead it:
    // one is its pivot, two leave it no freedom.
    static Motion ComputeFromPointMasses2D(std::span<const NodeHandle* const> nodes,
                                           std::span<const float> nodeRadius, float rbAngleDeg,
                                           bool pointMassesHaveInertia);

    // A node can be moved; an edge that hangs on a fixed joint can only be turned.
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
