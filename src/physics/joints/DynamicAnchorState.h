#pragma once

#include <cstdint>
#include <span>

#include "physics/bodies/Motion.h"

namespace Kelo::Physics {
struct SolverSettings;
}

namespace KeloPhysics {

struct RigidbodyState;

// How far a node is from the spot of the body where it is pinned, along x or along y. Nothing turns far
// within a step, so this distance is taken as linear in how the node and the body move:
//
//     posError = errorOffset + (node.pos - body.com) - deltaAngle0ToDeltaDistance * body.angle
struct AnchorAxis {
    float errorOffset = 0.0f;
    float deltaAngle0ToDeltaDistance = 0.0f;  // how far that spot moves for each radian that the body turns
    float invVirtualMass = 0.0f;              // 1 / the mass that an impulse along this axis has to move
    float posError = 0.0f;
};

// What is prepared for solving one anchor: the indices of the body's motion and of the node, and both axes.
struct DynamicAnchorSolveProcess {
    int16_t motionIdx0 = -1;
    int16_t nodeIdx1 = -1;
    // Used only if anchors are solved together with the edges.
    AnchorAxis x;
    AnchorAxis y;
};

// What the solver knows of a joint of the bridge that is pinned to a moving body. It is solved together with
// the bodies, or with the edges if SolverSettings has solveDynamicAnchorsInBridgeSolver and warm starts.
struct DynamicAnchorState {
    using Motion = Kelo::Physics::Solver::Motion;
    using SolverNode = Kelo::Physics::Solver::SolverNode;
    using SolverSettings = Kelo::Physics::SolverSettings;
    using Vec2 = Kelo::Math::Vec2;

    DynamicAnchorSolveProcess processBuffer;
    Vec2 anchor;        // where the node is pinned, in the frame of the body's object
    Vec2 pivotInLocal;  // the same spot in the body's frame, from its centre of mass
    float stiffness = 1.0f;
    float damping = 1.0f;
    // Work out the mass that an impulse has to move as if the impulse acted on the body at the pinned spot
    // and on the node itself, instead of halfway between the two.
    bool debug_dontUseAveragedPivot = true;
    // The sum of the impulses that corrected velocity errors since the last integration. A warm start repeats
    // them.
    Vec2 velImpulse_SinceIntegration;

    // Pins the node to the spot of the body where the node is now.
    void CalcAnchorAndPivot(RigidbodyState& body, Vec2 nodePosition);
    // To be called before every step. The indices say where the solver has the body's motion and the node.
    void PrepForSolving(const SolverSettings& settings, const RigidbodyState& body, int motionIdx0,
                        const SolverNode& node, int nodeIdx1);

    // Each of these goes through all anchors, in the order of the world's list.
    using Anchors = std::span<DynamicAnchorState>;
    static void All_Solve(Anchors anchors, SolverNode* nodes, Motion* motions,
                          const SolverSettings& settings);

    // The rest is for other settings than the game's (solver/generic/): for a warm start, and for anchors
    // that are solved with the edges.
    static void All_Warmstart(Anchors anchors, SolverNode* nodes, Motion* motions,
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
