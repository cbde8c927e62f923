#include "physics/bodies/SegmentMotionRef.h"

#include "engine/math/Numbers.h"
#include "foundation/Mathf.h"
#include "physics/solver/SolverEdge.h"

namespace Kelo::Physics::Solver {

namespace {

float InverseOrZero(float value) {
    return value != 0.0f ? 1.0f / value : 0.0f;
}

float AngleOf(Vec2 direction) {
    return engine::Atan2(direction.y, direction.x);
}

// The same angle, a full turn more or less if that brings it nearer to the reference.
float Unwrapped(float angle, float reference) {
    if (angle < reference - engine::Pi) return angle + 2.0f * engine::Pi;
    if (angle > reference + engine::Pi) return angle - 2.0f * engine::Pi;
    return angle;
}

}  // namespace

// All mass of the rod is at its ends. They balance at the share comT of its length, and turn about that
// point:
//
//     comT    = mass1 / (mass0 + mass1)
//     inertia = length^2 * (comT^2 * mass0 + (1 - comT)^2 * mass1)
//
// A rod with one fixed end can only turn about that end. The centre of mass is placed there, and only the
// mass at the other end resists.
void SegmentMotionRef::ComputeEdge_ComT_Mass_Inertia(const SolverEdge& edge, const SolverNode& node0,
                                                     const SolverNode& node1, Motion& motion) {
    const float mass0 = InverseOrZero(node0.invMass);
    const float mass1 = InverseOrZero(node1.invMass);
    const float lengthSqr = edge.length * edge.length;
    if (node0.invMass * node1.invMass != 0.0f) {
        comT = mass1 / (mass0 + mass1);
        motion.invMass = 1.0f / (mass0 + mass1);
        const float rest = 1.0f - comT;
        motion.invInertia = InverseOrZero(lengthSqr * (comT * comT * mass0 + rest * rest * mass1));
    } else if (node0.invMass + node1.invMass != 0.0f) {
        comT = node0.invMass == 0.0f ? 0.0f : 1.0f;
        motion.invMass = 0.0f;
        motion.invInertia = InverseOrZero(lengthSqr * (mass0 + mass1));
    } else {
        comT = 0.5f;
        motion.invMass = 0.0f;
        motion.invInertia = 0.0f;
    }
}

void SegmentMotionRef::CacheLevers(Vec2 node0ToNode1) {
    const Vec2 perpendicular = node0ToNode1.rotated90();
    angleToNode0 = perpendicular * -comT;
    angleToNode1 = perpendicular * (1.0f - comT);
}

void SegmentMotionRef::ConvertNodesToMotion_OutsideSolver(const SolverNode& node0, const SolverNode& node1,
                                                          Motion& motion,
                                                          float nodeToMotionVelocityMultiplier) {
    motion.com = node0.pos + comT * (node1.pos - node0.pos);
    motion.linVel = LerpUnclamped(node0.vel, node1.vel, comT) * nodeToMotionVelocityMultiplier;
    node0ToNode1 = node1.pos - node0.pos;
    node0ToNode1Before = (node1.pos - node1.vel) - (node0.pos - node0.vel);
}

void SegmentMotionRef::CacheAngle(Motion& motion, float nodeToMotionVelocityMultiplier) const {
    motion.angle = AngleOf(node0ToNode1);
    motion.angVel = 0.0f;
    if (motion.invInertia == 0.0f) return;

    float turned = motion.angle - AngleOf(node0ToNode1Before);
    if (turned <= -engine::Pi) {
        turned += 2.0f * engine::Pi;
    } else if (turned > engine::Pi) {
        turned -= 2.0f * engine::Pi;
    }
    motion.angVel = turned * nodeToMotionVelocityMultiplier;
}

void SegmentMotionRef::ConvertNodesToMotion_InSolver(const SolverNode* nodes, Motion& motion,
                                                     float nodeToMotionVelocityMultiplier) {
    const float lastAngle = motion.angle;
    ConvertNodesToMotion_OutsideSolver(nodes[worldIdx0], nodes[worldIdx1], motion,
                                       nodeToMotionVelocityMultiplier);
    CacheAngle(motion, nodeToMotionVelocityMultiplier);
    motion.angle = Unwrapped(motion.angle, lastAngle);
}

void SegmentMotionRef::ConvertNodesToMotion_InSolver_ComOnly(const SolverNode* nodes, Motion& motion) const {
    const Vec2 pos0 = nodes[worldIdx0].pos;
    const Vec2 pos1 = nodes[worldIdx1].pos;
    motion.com = LerpUnclamped(pos0, pos1, comT);
    motion.angle = Unwrapped(AngleOf(pos1 - pos0), motion.angle);
}

// The rod turns as fast as its ends move past each other, across the rod, divided by its length:
//
//     angVel = Cross(pos1 - pos0, vel1 - vel0) / length^2
void SegmentMotionRef::ConvertNodesToMotion_InSolver_VelOnly(const SolverNode* nodes, Motion& motion,
                                                             float velocityMultiplier) const {
    const SolverNode& node0 = nodes[worldIdx0];
    const SolverNode& node1 = nodes[worldIdx1];
    motion.linVel = LerpUnclamped(node0.vel, node1.vel, comT) * velocityMultiplier;
    motion.angVel = 0.0f;
    if (motion.invInertia == 0.0f) return;

    const Vec2 direction = node1.pos - node0.pos;
    const float across = Dot(direction.rotated90(), node1.vel - node0.vel);
    motion.angVel = across / (direction.sqrMagnitude() + Zv::Mathf::MinDenominator) * velocityMultiplier;
}

}  // namespace Kelo::Physics::Solver
