#pragma once

#include <cstdint>

#include "engine/core/Assert.h"
#include "physics/bodies/Motion.h"

namespace Kelo::Physics::Solver {

struct SolverEdge;

// Contacts treat a road piece as a rigid rod. SegmentMotionRef ties the motion of that rod to its two nodes:
// it makes the motion follow the nodes, and hands back to the nodes what a contact has changed.
struct SegmentMotionRef {
    // How far each node moves for each radian that the rod turns about its centre of mass.
    Vec2 angleToNode0;
    Vec2 angleToNode1;
    Vec2 node0ToNode1;
    Vec2 node0ToNode1Before;  // node0ToNode1 one integration ago
    float comT = 0.5f;        // where the centre of mass lies: 0 at node 0, 1 at node 1
    int16_t worldIdx0 = -1;
    int16_t worldIdx1 = -1;

    // Works out `comT` and the motion's mass and inertia.
    void ComputeEdge_ComT_Mass_Inertia(const SolverEdge& edge, const SolverNode& node0,
                                       const SolverNode& node1, Motion& motion);
    void CacheLevers(Vec2 node0ToNode1);  // works out angleToNode0 and angleToNode1

    // For use between steps. ConvertNodesToMotion_OutsideSolver makes the motion of every rod follow its
    // nodes, except for the angle, which costs far more. CacheAngle works that out for rods that may touch
    // something in the next step, from what the first call has stored in node0ToNode1 and node0ToNode1Before.
    void ConvertNodesToMotion_OutsideSolver(const SolverNode& node0, const SolverNode& node1, Motion& motion,
                                            float nodeToMotionVelocityMultiplier);
    void CacheAngle(Motion& motion, float nodeToMotionVelocityMultiplier) const;
    // For use while solving: does the same in one call. The angle continues from the last one, so that a rod
    // that turns past 180 degrees doesn't jump by a full turn.
    void ConvertNodesToMotion_InSolver(const SolverNode* nodes, Motion& motion,
                                       float nodeToMotionVelocityMultiplier);
    // One half of ConvertNodesToMotion_InSolver each: ComOnly position and angle, VelOnly the velocities.
    void ConvertNodesToMotion_InSolver_ComOnly(const SolverNode* nodes, Motion& motion) const;
    void ConvertNodesToMotion_InSolver_VelOnly(const SolverNode* nodes, Motion& motion,
                                               float velocityMultiplier) const;

    // Hand a change of the motion back to the nodes: each moves with the centre of mass and turns about it.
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
