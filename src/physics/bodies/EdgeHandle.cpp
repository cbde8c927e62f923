/*
 * Gives access to an edge's numbers, wherever they are stored, and recomputes those that depend on
 * material, strength or node masses. The accessors choose between the world's arrays and the
 * edge's own members on each call, so a reference must be fetched again after the edge joins or
 * leaves a world. A change of material goes through UpdateCachedStrength to the force limits,
 * while a change of mass needs the two Cache methods.
 */
#include "physics/bodies/EdgeHandle.h"

#include <cmath>

#include "engine/core/Assert.h"
#include "foundation/Mathf.h"
#include "physics/bodies/EdgeMaterial.h"
#include "physics/bodies/NodeHandle.h"
#include "physics/bodies/Spring.h"
#include "physics/world/WorldRecords.h"

namespace Kelo::Physics {

using KeloPhysics::EdgeMaterial;
using Solver::Motion;
using Solver::SegmentMotionRef;
using Solver::SolverEdge;

EdgeHandle::EdgeHandle(NodePtr node0, NodePtr node1)
    : WorldObjectImpl(Kind::Edge), node0(std::move(node0)), node1(std::move(node1)) {}

SolverEdge& EdgeHandle::solverEdge() {
    return world ? world->solverEdges[worldIdx] : m_RecordOutsideWorld;
}

const SolverEdge& EdgeHandle::solverEdge() const {
    return world ? world->solverEdges[worldIdx] : m_RecordOutsideWorld;
}

Motion& EdgeHandle::optional_motion() {
    ASSERT(world && segmentIdx >= 0);
    return world->segmentMotions[segmentIdx];
}

SegmentMotionRef& EdgeHandle::segmentMotionRef() {
    ASSERT(world && segmentIdx >= 0);
    return world->segmentMotionRefs[segmentIdx];
}

float EdgeHandle::maxForce() const {
    return world ? world->maxEdgeForces[worldIdx] : m_MaxForceOutsideWorld;
}

// In a world, the force lasts until the next UpdateCachedStrength. The solver's
// maxImpulsePerIntegration is not changed here.
void EdgeHandle::SetMaxForce(float force) {
    (world ? world->maxEdgeForces[worldIdx] : m_MaxForceOutsideWorld) = force;
}

void EdgeHandle::UpdateCachedStrength() {
    if (!world || !material) return;
    const float deltaTime = world->settings.deltaTimeForVelocityEdge;
    SetMaxForce(material->strength * world->settings.strengthMultiplier);
    // Force times time squared: strength 1000, multiplier 2 and a time step of 0.01 give a force
    // of 2000 and a limit of 0.2.
    solverEdge().maxImpulsePerIntegration = maxForce() * deltaTime * deltaTime;
}

void EdgeHandle::OverrideMaterial(const std::shared_ptr<const EdgeMaterial>& overrideMaterial) {
    // Compares pointers, not contents. Only the strength follows the new material at once;
    // stiffness and damping wait for CacheVirtualMassAndSolverStiffness.
    if (material == overrideMaterial) return;
    material = overrideMaterial;
    UpdateCachedStrength();
}

void EdgeHandle::RestoreMaterial() {
    OverrideMaterial(originalMaterial);
}

float EdgeHandle::VirtualMassBetween(const NodeHandle& node0, const NodeHandle& node1) {
    const float inverse = node0.solverNode().invMass + node1.solverNode().invMass;
    // Two nodes with an inverse mass of 0 give 0 instead of a division by zero. Two nodes of mass
    // 2 give 1, and one of them against a fixed node gives 2.
    return inverse == 0.0f ? 0.0f : 1.0f / inverse;
}

void EdgeHandle::CacheVirtualMassAndSolverStiffness() {
    ASSERT(world);
    SolverEdge& edge = solverEdge();
    // Has to be read before the next line overwrites it, for the ratio below.
    const float oldVirtualMass = edge.virtualMass;
    edge.virtualMass = VirtualMassBetween(*node0, *node1);
    if (material && material->isSpring) {
        Spring::Init(edge, world->settings, material->springConstant, material->dampingConstant);
    } else {
        edge.stiffness = edge.damping = 1.0f;
    }
    // A warm start begins with this impulse. Meant for the old mass, it is too much for a lighter one.
    const float ratio = edge.virtualMass / (oldVirtualMass + Zv::Mathf::MinDenominator);
    // From mass 4 to mass 1, a quarter of the impulse remains; a heavier edge keeps its impulse as
    // it is.
    if (ratio < 1.0f) edge.sumVelImpulses *= ratio;
}

void EdgeHandle::CacheCollisionDataForEdge(float nodeToMotionVelocityMultiplier) {
    // Must come before segmentMotionRef(), which asserts that the edge has a segment.
    if (!shapeHandleIndex.isValid()) return;
    const Solver::SolverNode& record0 = node0->solverNode();
    const Solver::SolverNode& record1 = node1->solverNode();
    SegmentMotionRef& segment = segmentMotionRef();
    segment.ComputeEdge_ComT_Mass_Inertia(solverEdge(), record0, record1, optional_motion());
    segment.ConvertNodesToMotion_OutsideSolver(record0, record1, optional_motion(),
                                               nodeToMotionVelocityMultiplier);
}

// The node indices are held twice, in the solver's edge and in the segment that ties a colliding
// edge to its nodes. Both must change together, or contacts would act on other nodes than the edge
// does.
void EdgeHandle::ResetNodeIndices() {
    ASSERT(node0 && node1);
    SolverEdge& edge = solverEdge();
    edge.nodeIdxA = node0->worldIdx;
    edge.nodeIdxB = node1->worldIdx;
    if (segmentIdx < 0) return;
    segmentMotionRef().worldIdx0 = node0->worldIdx;
    segmentMotionRef().worldIdx1 = node1->worldIdx;
}

float EdgeHandle::stressNormalizedSigned() const {
    return world ? -solverEdge().NormalizedTension(world->settings.numEdgeIntegrationsPerFrame) : 0.0f;
}

float EdgeHandle::stressNormalized() const {
    return std::fabs(stressNormalizedSigned());
}

float& EdgeHandle::smoothedStress() {
    return world ? world->smoothedStresses[worldIdx] : m_SmoothedStressOutsideWorld;
}

bool EdgeHandle::isDynamic() const {
    return node0->isDynamic() || node1->isDynamic();
}

}  // namespace Kelo::Physics
