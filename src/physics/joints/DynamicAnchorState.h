#pragma once

#include <cstdint>
#include <span>

#include "physics/bodies/Motion.h"

namespace Kelo::Physics {
struct SolverSettings;
}

namespace KeloPhysics {

struct RigidbodyState;

// The anchor along x or y, linearised about where its body stands at the start of a step:
//
//   distance = errorOffset + (node - com) - lever angle
struct AnchorAxis {
    float errorOffset = 0.0f;
    float deltaAngle0ToDeltaDistance = 0.0f;
    float invVirtualMass = 0.0f;
    float posError = 0.0f;
};

struct DynamicAnchorSolveProcess {
    int16_t motionIdx0 = -1;
    int16_t nodeIdx1 = -1;
    AnchorAxis x;  // both for the solve within the edges only
    AnchorAxis y;
};

// A bridge node pinned to a moving body, while both are in the world. It is solved with the bodies, or within
// the solve of the edges.
struct DynamicAnchorState {
    using Motion = Kelo::Physics::Solver::Motion;
    using SolverNode = Kelo::Physics::Solver::SolverNode;
    using SolverSettings = Kelo::Physics::SolverSettings;
    using Vec2 = Kelo::Math::Vec2;

    DynamicAnchorSolveProcess processBuffer;
    Vec2 anchor;        // in the frame of the body's object
    Vec2 pivotInLocal;  // the same point from the body's centre of mass
    float stiffness = 1.0f;
    float damping = 1.0f;
    bool debug_dontUseAveragedPivot = true;
    Vec2 velImpulse_SinceIntegration;

    // Due when the anchor joins the world: it holds the node where it is.
    void CalcAnchorAndPivot(RigidbodyState& body, Vec2 nodePosition);
    // Due for every step. The indices are those of the body's motion and of the node.
    void PrepForSolving(const SolverSettings& settings, const RigidbodyState& body, int motionIdx0,
                        const SolverNode& node, int nodeIdx1);

    // Each runs over all anchors in the order of the world's list.
    using Anchors = std::span<DynamicAnchorState>;
    static void All_Warmstart(Anchors anchors, SolverNode* nodes, Motion* motions,
                              const SolverSettings& settings);
    static void All_Solve(Anchors anchors, SolverNode* nodes, Motion* motions,
                          const SolverSettings& settings);

    static void All_RecalculatePositionErrors(Anchors anchors, SolverNode* nodes, Motion* motions);
    static void All_Warmstart_BridgeSolver(Anchors anchors, SolverNode* nodes, Motion* motions,
                                           const SolverSettings& settings);
    static void All_Solve_BridgeSolver(Anchors anchors, SolverNode* nodes, Motion* motions,
                                       const SolverSettings& settings);
    static void All_SolvePosition_BridgeSolver(Anchors anchors, SolverNode* nodes, Motion* motions,
                                               const SolverSettings& settings);
};

}  // namespace KeloPhysics
