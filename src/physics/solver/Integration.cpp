#include <cmath>

#include "engine/core/Assert.h"
#include "engine/core/Log.h"
#include "engine/math/Numbers.h"
#include "physics/solver/Solver.h"
#include "physics/solver/SolverSettings.h"

namespace Kelo::Physics::Solver {

// Moves nodes and bodies on by one integration of `deltaTime` seconds. Since a velocity is how far something
// goes in that time, only drag and gravity need to know how long it is:
//
//     position += velocity
//     velocity  = (1 - drag)^deltaTime * velocity + gravity * deltaTime^2
//
// The new velocity is for the next integration. Before that one moves anything, edges, joints and contacts
// correct it, so nothing ever moves by a fall that they would have stopped.
//
// What is faster than the settings allow is slowed down first: something that explodes would otherwise leave
// the world within a step, or pass through everything in it.
void ClipVelocityOfSingleMotion_4HFCD(Motion& motion, const SolverSettings& settings) {
    if (!settings.clipBodyVelocities) return;

    const float maxSpeed = settings.maxLinearVelocityDisplacement_perIntegrationIteration;
    const float speedSqr = motion.linVel.sqrMagnitude();
    if (speedSqr > maxSpeed * maxSpeed) {
        if (speedSqr > maxSpeed * (maxSpeed * 4.0f))
            engine::LogWarning("Linear velocity very high; clamping");
        motion.linVel *= maxSpeed / motion.linVel.magnitude();
    }
    const float maxSpin = settings.maxAngularVelocity_radPerSec_perIntegrationIteration;
    const float spin = std::fabs(motion.angVel);
    if (spin > maxSpin) {
        if (spin > 2.0f * maxSpin) engine::LogWarning("Angular velocity very high; clamping");
        motion.angVel = engine::Clamp(motion.angVel, -maxSpin, maxSpin);
    }
}

void IntegrateSingleMotion_NoClipVelocities_4HFCD(Motion& motion, float deltaTime,
                                                  const SolverSettings& settings) {
    ASSERT(deltaTime > 0.0f);
    motion.com += motion.linVel;
    motion.angle += motion.angVel;
    motion.linVel *= settings.oneLess_rigidbodyLinearDrag_PerIntegration;
    if (motion.invMass != 0.0f) motion.linVel += settings.scaledGravity * deltaTime * deltaTime;
    motion.angVel *= settings.oneLess_rigidbodyAngularDrag_PerIntegration;
}

void IntegrateMotions(std::span<Motion> bodies, float deltaTime, const SolverSettings& settings) {
    for (Motion& motion : bodies) {
        ClipVelocityOfSingleMotion_4HFCD(motion, settings);
        IntegrateSingleMotion_NoClipVelocities_4HFCD(motion, deltaTime, settings);
    }
}

void IntegrateNodes(std::span<SolverNode> nodes, float deltaTime, const SolverSettings& settings) {
    ASSERT(deltaTime > 0.0f);
    const float dragFactor = engine::Pow(1.0f - settings.nodeVelocityDrag, deltaTime);
    const Vec2 gravity = settings.scaledGravity * deltaTime * deltaTime;
    const float maxSpeed = settings.maxLinearVelocityDisplacement_perIntegrationIteration;
    const bool clips = settings.clipNodeVelocities;
    for (SolverNode& node : nodes) {
        if (clips && node.vel.sqrMagnitude() > maxSpeed * maxSpeed)
            node.vel *= maxSpeed / node.vel.magnitude();
        node.pos += node.vel;
        node.vel = dragFactor * node.vel + gravity * node.gravityScale;
    }
}

}  // namespace Kelo::Physics::Solver
