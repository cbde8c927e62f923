/*
 * Solves the anchors that hold nodes to rigid bodies, in two ways. All_Warmstart and All_Solve
 * work out the geometry at each call, while the _BridgeSolver functions use the axis values that
 * PrepForSolving stored. Both ways need CalcAnchorAndPivot once to fix the pinned spot and
 * PrepForSolving before each solve, and both add up their velocity impulses in
 * velImpulse_SinceIntegration, with which the next warmstart begins.
 */
#include "physics/joints/DynamicAnchorState.h"

#include "engine/math/Numbers.h"
#include "physics/bodies/JointUtil.h"
#include "physics/bodies/RigidbodyState.h"
#include "physics/solver/SolverSettings.h"

namespace KeloPhysics {

using Kelo::Math::Vec2;
using Kelo::Physics::JointSolverSettings;
using Kelo::Physics::SolverSettings;
using Kelo::Physics::Solver::Motion;
using Kelo::Physics::Solver::SolverNode;
using Kelo::Physics::Solver::JointUtil::ComputeInverseVirtualMass;

namespace {

// Looks up the body's motion and the node by the indices that PrepForSolving stored, so these must
// be valid for the arrays given. Anchors run in order, and a later one sees what earlier ones did
// to a shared body.
template <class Visit>
void ForEach(DynamicAnchorState::Anchors anchors, SolverNode* nodes, Motion* motions, Visit visit) {
    for (DynamicAnchorState& anchor : anchors)
        visit(anchor, motions[anchor.processBuffer.motionIdx0], nodes[anchor.processBuffer.nodeIdx1]);
}

// Calls `visit` with the motion of each anchor's body, and a temporary one for its node, which cannot turn.
template <class Visit>
void ForEachWithNodeAsMotion(DynamicAnchorState::Anchors anchors, SolverNode* nodes, Motion* motions,
                             const SolverSettings& settings, Visit visit) {
    ForEach(anchors, nodes, motions, [&](DynamicAnchorState& anchor, Motion& body, SolverNode& node) {
        Motion motion1 = Motion::ComputeFromNode(node, settings.nodeToMotionVelocityMultiplier);
        visit(anchor, body, motion1);
        // Only the velocity goes back to the node: its motion is a copy, whereas the body is
        // changed in place.
        node.vel = motion1.linVel * settings.motionToNodeVelocityMultiplier;
    });
}

void ApplyBetween(Vec2 impulse, Vec2 point, Motion& body, Motion& node) {
    body.ApplyImpulse(point, -impulse);
    node.ApplyImpulse(point, impulse);
}

// Holds the node at the spot of the body where it is pinned, which moves and turns with the body:
//
//     posError = node.com - pinned
//     velError = velocity of the node - velocity of that spot
//     impulse  = -mass * (stiffness * jointTau * posError + damping * jointDamping * velError)
//
// The mass that an impulse has to move depends on its direction, so x and y are solved one after the other.
// The impulse acts on the node, and its opposite on the body, halfway between the two points.
void SolveAnchor(DynamicAnchorState& anchor, Motion& body, Motion& node,
                 const JointSolverSettings& settings) {
    // Two immovable partners would give a division by zero below.
    if (body.invMass + node.invMass <= 0.0f) return;

    const Vec2 pinned = body.TransformPoint(anchor.pivotInLocal);
    const Vec2 middle = (pinned + node.com) * 0.5f;
    const Vec2 posError = node.com - pinned;
    // The choice affects only the masses; the impulse acts at the middle either way.
    const Vec2 pivot0 = anchor.debug_dontUseAveragedPivot ? pinned : middle;
    const Vec2 pivot1 = anchor.debug_dontUseAveragedPivot ? node.com : middle;
    const Vec2 massX(1.0f / ComputeInverseVirtualMass(body, node, pivot0, pivot1, Vec2::right), 0.0f);
    const Vec2 massY(0.0f, 1.0f / ComputeInverseVirtualMass(body, node, pivot0, pivot1, Vec2::up));
    for (Vec2 mass : {massX, massY}) {
        // Computed anew in each pass, because the impulse along x can turn the body and so change
        // the velocity along y at the pinned spot.
        const Vec2 velError = node.GetPointVelocity(node.com) - body.GetPointVelocity(pinned);
        // With an error of 0.1, a mass of 2, a stiffness of 1 and a jointTau of 0.5, the node gets
        // -0.1, back towards the spot.
        const Vec2 posImpulse = -Scale(posError, mass) * anchor.stiffness * settings.jointTau;
        const Vec2 velImpulse = -Scale(velError, mass) * anchor.damping * settings.jointDamping;
        // Only the velocity part is remembered, so a warmstart doesn't repeat corrections of
        // position.
        anchor.velImpulse_SinceIntegration += velImpulse;
        ApplyBetween(posImpulse + velImpulse, middle, body, node);
    }
}

// The functions below are for anchors that are solved together with the edges. They do the same with
// AnchorAxis, which is faster, for one axis at a time: `a` picks x or y of every vector.
using Axis = float Vec2::*;

float PosErrorOf(const AnchorAxis& axis, const Motion& body, const SolverNode& node, Axis a) {
    return axis.errorOffset + (node.pos.*a - body.com.*a) - axis.deltaAngle0ToDeltaDistance * body.angle;
}

void ApplyImpulse(const AnchorAxis& axis, float impulse, Motion& body, SolverNode& node, Axis a) {
    body.linVel.*a -= impulse * body.invMass;
    body.angVel -= axis.deltaAngle0ToDeltaDistance * impulse * body.invInertia;
    node.vel.*a += impulse * node.invMass;
}

void SolveAxis(const AnchorAxis& axis, DynamicAnchorState& anchor, Motion& body, SolverNode& node, Axis a,
               const JointSolverSettings& settings) {
    const float velError = node.vel.*a - body.linVel.*a - axis.deltaAngle0ToDeltaDistance * body.angVel;
    const float velImpulse = -(velError * anchor.damping * settings.jointDamping) / axis.invVirtualMass;
    // posError is the stored value, so once positions have moved it is out of date until
    // All_RecalculatePositionErrors runs. A positive error has to push the node back, hence the
    // subtraction below.
    const float posImpulse = axis.posError * anchor.stiffness * settings.jointTau / axis.invVirtualMass;
    ApplyImpulse(axis, velImpulse - posImpulse, body, node, a);
    anchor.velImpulse_SinceIntegration.*a += velImpulse;
}

void SolveAxisPosition(const AnchorAxis& axis, const DynamicAnchorState& anchor, Motion& body,
                       SolverNode& node, Axis a, const JointSolverSettings& settings) {
    const float maxError = settings.maxJointPositionCorrection;
    // Takes the error from the current positions, as the x pass may have changed the body's angle
    // by the time y is solved. The limit keeps a large error from being corrected in one jump:
    // with 0.2 allowed, 0.5 counts as 0.2.
    const float error = engine::Clamp(PosErrorOf(axis, body, node, a), -maxError, maxError);
    const float correction = -(error * anchor.stiffness * settings.jointPosTau) / axis.invVirtualMass;
    // Moves positions directly and leaves velocities and the remembered impulse as they are.
    body.com.*a -= correction * body.invMass;
    body.angle -= axis.deltaAngle0ToDeltaDistance * correction * body.invInertia;
    node.pos.*a += correction * node.invMass;
}

}  // namespace

void DynamicAnchorState::CalcAnchorAndPivot(RigidbodyState& body, Vec2 nodePosition) {
    // Has to come first, because the next lines read t2.
    body.CacheTransform2();
    anchor = body.t2.InvMul(nodePosition);
    // The same spot in a second frame: anchor is relative to t2, pivotInLocal to the motion, whose
    // origin is com.
    pivotInLocal = body.motion.InverseTransformPoint(body.t2 * anchor);
}

void DynamicAnchorState::PrepForSolving(const SolverSettings& settings, const RigidbodyState& body,
                                        int motionIdx0, const SolverNode& node, int nodeIdx1) {
    // Without warmstarting, the sum starts from zero each time; otherwise it carries over from the
    // previous solve.
    if (!settings.dynamicAnchors.useJointWarmstarting) velImpulse_SinceIntegration = Vec2::zero;
    processBuffer.motionIdx0 = static_cast<int16_t>(motionIdx0);
    processBuffer.nodeIdx1 = static_cast<int16_t>(nodeIdx1);

    const Motion& motion = body.motion;
    const Vec2 toPinned = body.t2.rotation * pivotInLocal;
    const Vec2 lever = toPinned.rotated90();
    const Vec2 posError = node.pos - (motion.com + toPinned);
    const float invMass = node.invMass + motion.invMass;
    // An impulse that passes beside com also turns the body, which adds to the inverse mass. With
    // an invMass of 1.5, toPinned (2, 0) and an invInertia of 0.25, x stays at 1.5 and y becomes
    // 1.5 + 4 * 0.25 = 2.5.
    processBuffer.x = {-toPinned.x + lever.x * motion.angle, lever.x,
                       invMass + toPinned.y * toPinned.y * motion.invInertia, posError.x};
    processBuffer.y = {-toPinned.y + lever.y * motion.angle, lever.y,
                       invMass + toPinned.x * toPinned.x * motion.invInertia, posError.y};
}

void DynamicAnchorState::All_Warmstart(Anchors anchors, SolverNode* nodes, Motion* motions,
                                       const SolverSettings& settings) {
    ForEachWithNodeAsMotion(
        anchors, nodes, motions, settings, [&](DynamicAnchorState& anchor, Motion& body, Motion& node) {
            // The sum is scaled before use, so that it matches what is applied: with a ratio of
            // 0.8, 10 becomes 8, and All_Solve adds to that 8. A second call in the same solve
            // would shrink it again.
            anchor.velImpulse_SinceIntegration *= settings.dynamicAnchors.jointWarmstartingRatio;
            const Vec2 pinned = body.TransformPoint(anchor.pivotInLocal);
            ApplyBetween(anchor.velImpulse_SinceIntegration, (pinned + node.com) * 0.5f, body, node);
        });
}

void DynamicAnchorState::All_Solve(Anchors anchors, SolverNode* nodes, Motion* motions,
                                   const SolverSettings& settings) {
    ForEachWithNodeAsMotion(anchors, nodes, motions, settings,
                            [&](DynamicAnchorState& anchor, Motion& body, Motion& node) {
                                SolveAnchor(anchor, body, node, settings.dynamicAnchors);
                            });
}

void DynamicAnchorState::All_RecalculatePositionErrors(Anchors anchors, SolverNode* nodes, Motion* motions) {
    ForEach(anchors, nodes, motions,
            [](DynamicAnchorState& anchor, const Motion& body, const SolverNode& node) {
                DynamicAnchorSolveProcess& process = anchor.processBuffer;
                process.x.posError = PosErrorOf(process.x, body, node, &Vec2::x);
                process.y.posError = PosErrorOf(process.y, body, node, &Vec2::y);
            });
}

void DynamicAnchorState::All_Warmstart_BridgeSolver(Anchors anchors, SolverNode* nodes, Motion* motions,
                                                    const SolverSettings& settings) {
    ForEach(anchors, nodes, motions, [&](DynamicAnchorState& anchor, Motion& body, SolverNode& node) {
        const DynamicAnchorSolveProcess& process = anchor.processBuffer;
        anchor.velImpulse_SinceIntegration *= settings.dynamicAnchors.jointWarmstartingRatio;
        ApplyImpulse(process.x, anchor.velImpulse_SinceIntegration.x, body, node, &Vec2::x);
        ApplyImpulse(process.y, anchor.velImpulse_SinceIntegration.y, body, node, &Vec2::y);
    });
}

void DynamicAnchorState::All_Solve_BridgeSolver(Anchors anchors, SolverNode* nodes, Motion* motions,
                                                const SolverSettings& settings) {
    ForEach(anchors, nodes, motions, [&](DynamicAnchorState& anchor, Motion& body, SolverNode& node) {
        // Ends only this anchor's visit, not the loop, and keeps SolveAxis from dividing by an
        // inverse mass of zero.
        if (body.invMass + node.invMass <= 0.0f) return;
        SolveAxis(anchor.processBuffer.x, anchor, body, node, &Vec2::x, settings.dynamicAnchors);
        SolveAxis(anchor.processBuffer.y, anchor, body, node, &Vec2::y, settings.dynamicAnchors);
    });
}

void DynamicAnchorState::All_SolvePosition_BridgeSolver(Anchors anchors, SolverNode* nodes, Motion* motions,
                                                        const SolverSettings& settings) {
    ForEach(anchors, nodes, motions, [&](DynamicAnchorState& anchor, Motion& body, SolverNode& node) {
        if (body.invMass + node.invMass <= 0.0f) return;
        SolveAxisPosition(anchor.processBuffer.x, anchor, body, node, &Vec2::x, settings.dynamicAnchors);
        SolveAxisPosition(anchor.processBuffer.y, anchor, body, node, &Vec2::y, settings.dynamicAnchors);
    });
}

}  // namespace KeloPhysics
