/*
 * Runs the contact passes over one list of contacts, in order, so that each contact builds on what
 * the earlier ones changed. Motions of bodies are changed in place. For the bridge the nodes hold
 * the state: an edge's motion is brought up to date from its nodes, corrected, and the change goes
 * straight back to them. Warm starting and SolveContacts change velocities, while the post
 * projection changes positions. Within an iteration the warm start has to come before the solve,
 * because it overwrites the impulse sums since the last integration, to which the solve adds.
 */
#include "physics/solver/ContactSolver.h"

#include <algorithm>

#include "engine/core/Assert.h"
#include "physics/collision/CollisionInfo.h"
#include "physics/solver/ContactImpulse.h"
#include "physics/solver/EdgeSchedule.h"
#include "physics/solver/SolverSettings.h"
#include "physics/solver/generic/TwoPointSolver.h"

namespace Kelo::Physics::Solver {

using KeloPhysics::CollisionInfo;
using KeloPhysics::EntityTypes;

namespace {

// A pass changes either the velocities or the positions of motions. `WriteVelocities` and `WritePositions`
// hand such a change back to the nodes from which a motion was made.
struct WriteVelocities {
    static void ToNode(const Motion& motion, SolverNode& node, const ContactSolverSettings& settings) {
        // The whole velocity can be stored, not a difference, because ApplyToMotions made this
        // motion from the same node just before.
        node.vel = motion.linVel * settings.motionToNodeVelocityMultiplier;
    }
    static void ToSegment(const Motion& motion, const Motion& before, const SegmentMotionRef& segment,
                          SolverNode* nodes, const ContactSolverSettings& settings) {
        segment.UpdateNodeVelocities_SegmentFast(motion.linVel - before.linVel, motion.angVel - before.angVel,
                                                 nodes, settings.motionToNodeVelocityMultiplier);
    }
};

struct WritePositions {
    static void ToNode(const Motion& motion, SolverNode& node, const ContactSolverSettings&) {
        node.pos = motion.com;
    }
    static void ToSegment(const Motion& motion, const Motion& before, const SegmentMotionRef& segment,
                          SolverNode* nodes, const ContactSolverSettings&) {
        segment.UpdateNodePositions_SegmentFast(motion.com - before.com, motion.angle - before.angle, nodes);
    }
};

// Whether shape 0 or shape 1 of a contact belongs to an edge or a node of the bridge. All others belong to
// bodies.
bool HasEdge0(EntityTypes types) {
    return types == EntityTypes::EdgeEdge || types == EntityTypes::EdgeNode;
}

bool HasEdge1(EntityTypes types) {
    return types == EntityTypes::BodyEdge || types == EntityTypes::EdgeEdge;
}

bool HasNode1(EntityTypes types) {
    return types == EntityTypes::BodyNode || types == EntityTypes::EdgeNode;
}

// Runs a part of the solve on the contact's two motions and hands back to the nodes what it changed.
template <class WriteBack, class Correct>
void ApplyToMotions(const CollisionInfo& info, const ContactSolverInput& input, Correct correct) {
    const EntityTypes types = info.entityTypes;
    // Between two nodes nothing is corrected: `correct` isn't called at all.
    if (types == EntityTypes::Invalid || types == EntityTypes::NodeNode) return;

    const ContactSolverSettings& settings = *info.contactSolverSettings;
    Motion* const motions = input.motions.data();
    SolverNode* const nodes = input.nodes.data();
    Motion& motion0 = motions[info.motionIdx0];
    // The end nodes of an edge are given the difference from this copy, so it has to be taken
    // before `correct` runs.
    const Motion before0 = motion0;
    const auto writeBack = [&](const Motion& motion, const Motion& before) {
        if (motion.CanMove())
            WriteBack::ToSegment(motion, before, input.segments[motion.segment], nodes, settings);
    };

    if (HasNode1(types)) {
        SolverNode& node = nodes[info.motionIdx1];
        // This motion is a temporary one. What `correct` does to it would be lost without the
        // ToNode call below.
        Motion motion1 = Motion::ComputeFromNode(node, settings.nodeToMotionVelocityMultiplier);
        correct(motion0, motion1);
        if (HasEdge0(types)) writeBack(motion0, before0);
        WriteBack::ToNode(motion1, node, settings);
        return;
    }
    Motion& motion1 = motions[info.motionIdx1];
    const Motion before1 = motion1;
    correct(motion0, motion1);
    if (HasEdge0(types)) writeBack(motion0, before0);
    if (HasEdge1(types)) writeBack(motion1, before1);
}

// Updates the motions of the contact's road pieces from their nodes, which other contacts may have changed.
template <class Refresh>
void RefreshSegments(const CollisionInfo& info, const ContactSolverInput& input, Refresh refresh) {
    const auto refreshMotion = [&](int motionIdx) {
        Motion& motion = input.motions[motionIdx];
        // The segment index isn't checked here, so a contact whose type names an edge must point
        // at a motion that has a segment.
        refresh(input.segments[motion.segment], motion);
    };
    if (HasEdge0(info.entityTypes)) refreshMotion(info.motionIdx0);
    if (HasEdge1(info.entityTypes)) refreshMotion(info.motionIdx1);
}

void RecomputeDistance(CollisionInfo& info, const ContactSolverInput& input) {
    if (info.entityTypes == EntityTypes::NodeNode) {
        info.RecalculateDistanceRB_Node0_Node1(input.nodes.data());
    } else if (HasNode1(info.entityTypes)) {
        info.RecalculateDistanceRB_Node1(input.motions.data(), input.nodes.data());
    } else if (info.entityTypes != EntityTypes::Invalid) {
        info.RecalculateDistanceRB(input.motions.data());
    }
}

void RecomputeMinDistance(CollisionInfo& info, const ContactSolverInput& input) {
    RecomputeDistance(info, input);
    info.minDistanceInFrame = std::min(info.minDistanceInFrame, info.distance);
}

// A contact acts from the moment in a step when its surfaces have come near enough.
bool IsActive(const CollisionInfo& info) {
    // The smallest distance counts, not the present one, so a contact that has become active stays
    // so when its surfaces part again. With a limit of 0.02 and distances of 0.05, 0.01 and 0.03,
    // it is inactive at first and active for the other two.
    return info.minDistanceInFrame <= info.maxContactPointDistance_experiment;
}

// Solves both points between two bodies together. False if they have to be solved one by one.
bool SolveTwoPoints(CollisionInfo& info, CollisionInfo& next, const ContactSolverInput& input) {
    // This path neither refreshes the motions of edges nor writes to nodes, so it takes pairs of
    // bodies only. Both points have to be active, and both are solved on the motions of the first.
    if (!info.contactSolverSettings->useTwoPointSolver || !info.hasSecondPoint ||
        info.entityTypes != EntityTypes::BodyBody || !IsActive(info) ||
        next.minDistanceInFrame > next.maxContactPointDistance_experiment)
        return false;
    info.MaybeOnlyInitReferenceDepth();
    next.MaybeOnlyInitReferenceDepth();
    return SolveTwoCollisions_AnyShape(info, next, input.motions[info.motionIdx0],
                                       input.motions[info.motionIdx1]);
}

void SolveOnePoint(CollisionInfo& info, CollisionInfo& next, const ContactSolverInput& input) {
    if (!IsActive(info)) {
        info.ResetReferenceDepth();
        return;
    }
    // Has to come before the solve, because ComputePosError measures the overlap against the
    // reference depth.
    info.MaybeOnlyInitReferenceDepth();
    const float multiplier = info.contactSolverSettings->nodeToMotionVelocityMultiplier;
    // Velocities are enough here, as the solve below hands only velocities back to the nodes.
    RefreshSegments(info, input, [&](const SegmentMotionRef& segment, Motion& motion) {
        segment.ConvertNodesToMotion_InSolver_VelOnly(input.nodes.data(), motion, multiplier);
    });
    ApplyToMotions<WriteVelocities>(info, input, [&](Motion& motion0, Motion& motion1) {
        SolveOneCollision_AnyShape(info, next, motion0, motion1);
    });
}

}  // namespace

// Marks the nodes that the contacts refer to: both ends of an edge, and a node that is itself one
// of the shapes. A node with several contacts is marked several times.
void ContactSolver::MarkSharedNodes(ContactSolverInput input, EdgeSchedule& schedule) {
    const auto markEdge = [&](int motionIdx) {
        const SegmentMotionRef& segment = input.segments[input.motions[motionIdx].segment];
        schedule.MarkSharedNode(segment.worldIdx0);
        schedule.MarkSharedNode(segment.worldIdx1);
    };
    for (const CollisionInfo& info : input.collisions) {
        if (HasEdge0(info.entityTypes)) markEdge(info.motionIdx0);
        if (HasEdge1(info.entityTypes)) markEdge(info.motionIdx1);
        if (info.entityTypes == EntityTypes::NodeNode) schedule.MarkSharedNode(info.nodeIdx0());
        if (info.entityTypes == EntityTypes::NodeNode || HasNode1(info.entityTypes))
            schedule.MarkSharedNode(info.nodeIdx1());
    }
}

void ContactSolver::RefreshSegmentMotions(ContactSolverInput input, const SolverSettings& settings) {
    for (Motion& motion : input.motions) {
        // A negative index means that the motion has no segment, so there are no nodes to read it
        // from.
        if (motion.segment < 0) continue;
        const SegmentMotionRef& segment = input.segments[motion.segment];
        segment.ConvertNodesToMotion_InSolver_ComOnly(input.nodes.data(), motion);
        segment.ConvertNodesToMotion_InSolver_VelOnly(input.nodes.data(), motion,
                                                      settings.nodeToMotionVelocityMultiplier);
    }
}

void ContactSolver::SolveContacts(ContactSolverInput input, bool recomputeDistance) {
    const std::span<CollisionInfo> collisions = input.collisions;
    for (size_t i = 0; i < collisions.size(); i++) {
        CollisionInfo& info = collisions[i];
        ASSERT(!info.hasSecondPoint || i + 1 < collisions.size());
        CollisionInfo& next = info.hasSecondPoint ? collisions[i + 1] : info;
        // The second point of a pair has to follow the first directly in the list. It gets a turn
        // of its own only if the two weren't solved together; its distance was then already
        // measured along with the first.
        const bool isSecond = i > 0 && collisions[i - 1].hasSecondPoint;
        if (recomputeDistance && !isSecond) {
            RecomputeMinDistance(info, input);
            // Needed before the first point is solved, because both SolveTwoPoints and the
            // friction of the first point look at the smallest distance of the second.
            if (info.hasSecondPoint) RecomputeMinDistance(next, input);
        }
        if (SolveTwoPoints(info, next, input)) {
            // Steps over the second point. If a pair at 4 and 5 was solved together, the loop goes
            // on at 6.
            i++;
        } else {
            SolveOnePoint(info, next, input);
        }
    }
}

void ContactSolver::MaybeWarmStartContacts(ContactSolverInput input, int iterationNumber,
                                           const SolverSettings& settings, bool recomputeDistance) {
    if (!settings.bodyContact.useContactWarmstarting && !settings.bridgeContact.useContactWarmstarting)
        return;
    // If the whole step shares one integration, the stored impulses may be applied just once.
    // Otherwise each iteration integrates by itself and begins with a warm start of its own.
    if (!settings.integrateInSolverIterations && iterationNumber != 0) return;

    for (CollisionInfo& info : input.collisions) {
        if (recomputeDistance) RecomputeMinDistance(info, input);
        if (IsActive(info) && info.contactSolverSettings->useContactWarmstarting) {
            // The motions of edges needn't be refreshed first: the impulse comes from stored sums,
            // not from velocities, and the nodes are given only the change.
            ApplyToMotions<WriteVelocities>(info, input, [&](Motion& motion0, Motion& motion1) {
                WarmstartOneCollision_AnyShape(info, motion0, motion1);
            });
        } else if (iterationNumber == 0 || info.contactSolverSettings->hackTest) {
            // Without this, impulses from the step before would stay in a contact that isn't
            // warm-started now. In later iterations they are kept, unless hackTest is set.
            info.ZeroWarmstartingImpulses();
        }
    }
}

void ContactSolver::SolveContacts_PostProjection(ContactSolverInput input, bool isLastFrame) {
    for (CollisionInfo& info : input.collisions) {
        const ContactSolverSettings& settings = *info.contactSolverSettings;
        if (!settings.useContactWarmstarting) continue;
        if (!isLastFrame && !settings.runPostProjectionInCollisionOnEveryIntegration) continue;

        // Earlier contacts in this loop may have moved the nodes, so the position has to be
        // current before the distance is measured again.
        RefreshSegments(info, input, [&](const SegmentMotionRef& segment, Motion& motion) {
            segment.ConvertNodesToMotion_InSolver_ComOnly(input.nodes.data(), motion);
        });
        const float distance = info.distance;  // put back below, because listeners are told this one
        RecomputeDistance(info, input);
        // Contacts that are apart must be left out, because a positive distance would turn the
        // correction round and pull the shapes together. With a distance of -0.05 and a
        // maxPositionCorrection of 0.02, the correction works on a depth of -0.02.
        if (info.distance < 0.0f) {
            ApplyToMotions<WritePositions>(info, input, [&](Motion& motion0, Motion& motion1) {
                PostProjectOneCollision_AnyShape(info, motion0, motion1);
            });
        }
        info.distance = distance;
    }
}

}  // namespace Kelo::Physics::Solver
