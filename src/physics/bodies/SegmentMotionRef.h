#pragma once

#include <cstdint>

#include "physics/bodies/Motion.h"

namespace Kelo::Physics::Solver {

struct SolverEdge;

// What ties the motion of a colliding edge to its two nodes.
struct SegmentMotionRef {
    // How far each node moves per radian that the edge turns about its centre of mass.
    Vec2 angleToNode0;
    Vec2 angleToNode1;
    Vec2 node0ToNode1;
    Vec2 node0ToNode1Before;  // an integration ago
    float comT = 0.5f;        // where the centre of mass lies: 0 at node 0, 1 at node 1
    int16_t worldIdx0 = -1;
    int16_t worldIdx1 = -1;

    // Sets the centre and the motion's mass and inertia. An end that stands still is the pivot of the other.
    void ComputeEdge_ComT_Mass_Inertia(const SolverEdge& edge, const SolverNode& node0,
                                       const SolverNode& node1, Motion& motion);
    void CacheLevers(Vec2 node0ToNode1);

    // Between steps. The angle costs most, and only an edge that may touch something in the next step needs
    // it: it has a call of its own, from how the nodes stood at the first one.
    void ConvertNodesToMotion_OutsideSolver(const SolverNode& node0, const SolverNode& node1, Motion& motion,
                                            float nodeToMotionVelocityMultiplier);
    void CacheAngle(Motion& motion, float nodeToMotionVelocityMultiplier) const;
    // Both for the solver's nodes; the angle goes on from the last one instead of jumping by a full turn.
    void ConvertNodesToMotion_InSolver(const SolverNode* nodes, Motion& motion,
                                       float nodeToMotionVelocityMultiplier);
    // Only one half of it each: place and angle, or velocities.
    void ConvertNodesToMotion_InSolver_ComOnly(const SolverNode* nodes, Motion& motion) const;
    void ConvertNodesToMotion_InSolver_VelOnly(const SolverNode* nodes, Motion& motion,
                                               float velocityMultiplier) const;

    // Hand what changed in the motion on to the nodes.
    void UpdateNodeVelocities_SegmentFast(Vec2 dCom, float dAngle, SolverNode* nodes,
                                          float motionToNodeVelocityMultiplier) const {
        nodes[worldIdx0].vel += (angleToNode0 * dAngle + dCom) * motionToNodeVelocityMultiplier;
        nodes[worldIdx1].vel += (angleToNode1 * dAngle + dCom) * motionToNodeVelocityMultiplier;
    }
    void UpdateNodePositions_SegmentFast(Vec2 dCom, float dAngle, SolverNode* nodes) const {
        nodes[worldIdx0].pos += angleToNode0 * dAngle + dCom;
        nodes[worldIdx1].pos += angleToNode1 * dAngle + dCom;
    }
};

}  // namespace Kelo::Physics::Solver
