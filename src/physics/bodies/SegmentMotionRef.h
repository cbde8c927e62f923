#pragma once

#include <cstdint>

#include "engine/core/Assert.h"
#include "physics/bodies/Motion.h"

namespace Kelo::Physics::Solver {

struct SolverEdge;

// Contacts treat a road piece as a rigid rod. This ties the motion of the rod to its two nodes: it follows
// them, and hands back what a contact has changed.
struct SegmentMotionRef {
    // How far each node moves for each radian that the rod turns about its centre of mass.
    Vec2 angleToNode0;
    Vec2 angleToNode1;
    Vec2 node0ToNode1;
    Vec2 node0ToNode1Before;  // the same one integration ago
    float comT = 0.5f;        // where the centre of mass lies: 0 at node 0, 1 at node 1
    int16_t worldIdx0 = -1;
    int16_t worldIdx1 = -1;

    // Works out `comT` and the motion's mass and inertia.
    void ComputeEdge_ComT_Mass_Inertia(const SolverEdge& edge, const SolverNode& node0,
                                       const SolverNode& node1, Motion& motion);
    void CacheLevers(Vec2 node0ToNode1);  // the first two fields

    // For use between steps. Every rod follows its nodes by the first call. The angle costs far more, so it
    // has a call of its own, for rods that may touch something in the next step. That uses the notes of the
    // first.
    void ConvertNodesToMotion_OutsideSolver(const SolverNode& node0, const SolverNode& node1, Motion& motion,
                                            float nodeToMotionVelocityMultiplier);
    void CacheAngle(Motion& motion, float nodeToMotionVelocityMultiplier) const;
    // For use while solving: both calls in one. The angle goes on from the last one, so that a rod that turns
    // past 180 degrees doesn't jump by a full turn.
    void ConvertNodesToMotion_InSolver(const SolverNode* nodes, Motion& motion,
                                       float nodeToMotionVelocityMultiplier);
    // Each does one half of that: position and angle, or velocities.
    void ConvertNodesToMotion_InSolver_ComOnly(const SolverNode* nodes, Motion& motion) const;
    void ConvertNodesToMotion_InSolver_VelOnly(const SolverNode* nodes, Motion& motion,
                                               float velocityMultiplier) const;

    // Hand a change of the motion back to the nodes: each moves with the centre and turns about it.
    void UpdateNodeVelocities_SegmentFast(Vec2 dCom, float dAngle, SolverNode* nodes,
                                          float motionToNodeVelocityMultiplier) const {
        ASSERT(worldIdx0 >= 0 && worldIdx1 >= 0);
        nodes[worldIdx0].vel += (angleToNode0 * dAngle + dCom) * motionToNodeVelocityMultiplier;
        nodes[worldIdx1].vel += (angleToNode1 * dAngle + dCom) * motionToNodeVelocityMultiplier;
    }
    void UpdateNodePositions_SegmentFast(Vec2 dCom, float dAngle, SolverNode* nodes) const {
        ASSERT(worldIdx0 >= 0 && worldIdx1 >= 0);
        nodes[worldIdx0].pos += angleToNode0 * dAngle + dCom;
        nodes[worldIdx1].pos += angleToNode1 * dAngle + dCom;
    }
};

}  // namespace Kelo::Physics::Solver
