/*
 * Combines nodes into the motion of one rigid body, and converts points and directions between the
 * world and that body's frame. ComputeFromPointMasses2D goes through the nodes twice, because
 * inertia and spin are measured about the centre that the first pass finds.
 */
#include "physics/bodies/Motion.h"

#include "engine/core/Assert.h"
#include "engine/math/Numbers.h"
#include "physics/bodies/NodeHandle.h"
#include "physics/math/Rotation2.h"

namespace Kelo::Physics::Solver {

namespace {

Kelo::Math::Rotation2 RotationOf(float radians) {
    return Kelo::Math::Rotation2::Rotation_Slow(radians * engine::RadiansToDegrees);
}

}  // namespace

// Masses 1 at (0, 0) and 3 at (4, 0) give the centre (3, 0) and the inertia 1 * 9 + 3 * 1 = 12.
// `nodeRadius` is read only with pointMassesHaveInertia, and then needs one entry per node.
Motion Motion::ComputeFromPointMasses2D(std::span<const NodeHandle* const> nodes,
                                        std::span<const float> nodeRadius, float rbAngleDeg,
                                        bool pointMassesHaveInertia) {
    ASSERT(!pointMassesHaveInertia || nodeRadius.size() == nodes.size());
    Motion result;
    result.angle = rbAngleDeg * engine::DegreesToRadians;
    int numKinematic = 0;
    float mass = 0.0f;
    Vec2 massPos, massVel;
    const SolverNode* pivot = nullptr;
    for (const NodeHandle* node : nodes) {
        const SolverNode& record = node->solverNode();
        if (node->isKinematic()) {
            ++numKinematic;
            pivot = &record;
            continue;
        }
        mass += node->mass();
        massPos += record.pos * node->mass();
        massVel += record.vel * node->mass();
    }
    // A kinematic node takes the place of the centre of mass, so the body can turn about it but
    // invMass is not set from the other nodes. With several, the last one counts.
    if (pivot) {
        result.com = pivot->pos;
        result.linVel = pivot->vel;
    } else if (mass != 0.0f) {
        result.invMass = 1.0f / mass;
        result.com = massPos * result.invMass;
        result.linVel = massVel * result.invMass;
    }
    // Two fixed points leave no freedom to turn, so invInertia and angVel keep their initial
    // values.
    if (numKinematic > 1) return result;

    float inertia = 0.0f, angularMomentum = 0.0f;
    for (size_t i = 0; i < nodes.size(); ++i) {
        if (nodes[i]->isKinematic()) continue;
        const SolverNode& record = nodes[i]->solverNode();
        const Vec2 arm = record.pos - result.com;
        // A solid disc's inertia per unit of mass: radius 2 gives 2, so a mass of 3 adds 6.
        const float own = pointMassesHaveInertia ? 0.5f * nodeRadius[i] * nodeRadius[i] : 0.0f;
        inertia += nodes[i]->mass() * (arm.sqrMagnitude() + own);
        angularMomentum += nodes[i]->mass() * Cross(arm, record.vel - result.linVel);
    }
    // The inertia is 0 for a single node without inertia of its own, since it lies on the centre.
    if (inertia != 0.0f) result.invInertia = 1.0f / inertia;
    result.angVel = angularMomentum * result.invInertia;
    return result;
}

Vec2 Motion::TransformPoint(Vec2 point) const {
    return com + TransformDirection(point);
}

Vec2 Motion::InverseTransformPoint(Vec2 point) const {
    return InverseTransformDirection(point - com);
}

Vec2 Motion::TransformDirection(Vec2 direction) const {
    return RotationOf(angle) * direction;
}

Vec2 Motion::InverseTransformDirection(Vec2 direction) const {
    return RotationOf(angle).InvMul(direction);
}

}  // namespace Kelo::Physics::Solver
