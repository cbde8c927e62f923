#pragma once

#include <cstdint>
#include <span>

#include "physics/Motion.h"

namespace Kelo::Physics {
struct SolverSettings;
}

namespace KeloPhysics {

// The anchor linearised about where its body stands at the start of a step.
struct DynamicAnchorSolveProcess {
    using Vec2 = Kelo::Math::Vec2;

    int16_t motionIdx0 = -1;
    int16_t nodeIdx1 = -1;
    Vec2 posError;
    float errorOffset_DirX = 0.0f;
    float errorOffset_DirY = 0.0f;
    float deltaAngle0ToDeltaDistance_DirX = 0.0f;
    float deltaAngle0ToDeltaDistance_DirY = 0.0f;
    Vec2 invVirtualMass;
};

// A bridge node pinned to a moving body, while both are in the world.
struct DynamicAnchorState {
    using Vec2 = Kelo::Math::Vec2;

    // Both indices are set for every step, in either way of solving.
    DynamicAnchorSolveProcess processBuffer;
    Vec2 anchor;        // in the frame of the body's object
    Vec2 pivotInLocal;  // the same point from the body's centre of mass
    float stiffness = 1.0f;
    float damping = 1.0f;
    bool debug_dontUseAveragedPivot = true;
    Vec2 velImpulse_SinceIntegration;

    // Each runs over all anchors in the order of the world's list.
    using Anchors = std::span<DynamicAnchorState>;
    using Motion = Kelo::Physics::Solver::Motion;
    using SolverNode = Kelo::Physics::Solver::SolverNode;
    using SolverSettings = Kelo::Physics::SolverSettings;
    static void All_Warmstart(Anchors anchors, SolverNode* nodes, Motion* motions,
                              const SolverSettings& settings);
    static void All_Solve(Anchors anchors, SolverNode* nodes, Motion* motions,
                          const SolverSettings& settings);

    // The same within the solve of the edges.
    static void All_Warmstart_BridgeSolver(Anchors anchors, SolverNode* nodes, Motion* motions,
                                           const SolverSettings& settings);
    static void All_Solve_BridgeSolver(Anchors anchors, SolverNode* nodes, Motion* motions,
                                       const SolverSettings& settings);
    static void All_SolvePosition_BridgeSolver(Anchors anchors, SolverNode* nodes, Motion* motions,
                                               const SolverSettings& settings);
};

}  // namespace KeloPhysics
