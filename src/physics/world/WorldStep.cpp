/*
 * Advances the world by one fixed step, with FixedUpdate_Manual running every stage in turn.
 * Queued changes and moved hydraulics go into the solver's arrays first, then contacts are found,
 * the solver runs, and the results go back to bodies and shapes. Nodes and edges live in the
 * solver's arrays, while body motions are copied in before the solve and copied out after it.
 * These arrays are matched by index with nodeHandles, edgeHandles and bodies, so an entry must not
 * move between a stage that fills an array and one that reads it.
 */
#include <algorithm>
#include <cmath>

#include "engine/core/Assert.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "physics/bodies/EdgeHandle.h"
#include "physics/bodies/Joint.h"
#include "physics/bodies/Node.h"
#include "physics/bodies/NodeHandle.h"
#include "physics/bodies/Rigidbody.h"
#include "physics/collision/Collide.h"
#include "physics/collision/FastTriggerManager.h"
#include "physics/collision/OneAxisSweepAndPrune.h"
#include "physics/collision/PersistentCollisionCache.h"
#include "physics/debug/Timer.h"
#include "physics/debug/WorldValidator.h"
#include "physics/glue/BridgeUnderWater.h"
#include "physics/glue/RigidbodiesVisibleAboveWaterBed.h"
#include "physics/glue/TriggerManager.h"
#include "physics/glue/WorldSyncUtil.h"
#include "physics/joints/DynamicAnchorJoint.h"
#include "physics/joints/HydraulicController.h"
#include "physics/math/GlDrawer.h"
#include "physics/solver/Solver.h"
#include "physics/world/Action.h"
#include "physics/world/IEdgeBreakListener.h"
#include "physics/world/IStepListener.h"
#include "physics/world/IWorldListener.h"
#include "physics/world/World.h"

// The part of World that advances everything by one step. The order of its stages decides how bridges behave,
// so it must stay as it is.
namespace KeloPhysics {

using Kelo::Math::Vec2;
using Kelo::Physics::IEdgeBreakListener;
using Kelo::Physics::ShapeHandle;
using Kelo::Physics::ShapeHandleIndex;
using Kelo::Physics::Gameplay::TriggerManager;
using Kelo::Physics::Scene::BridgeUnderWater;
using Kelo::Physics::Scene::RigidbodiesVisibleAboveWaterBed;
using Kelo::Physics::Solver::Motion;
using Kelo::Physics::Solver::SolverEdge;
using Kelo::Physics::Solver::SolverNode;
using Utils::Timer;
using Utils::TimerId;
using Viewers::GlDrawer;
namespace WorldSyncUtil = Kelo::Physics::Scene::WorldSyncUtil;

void World::FixedUpdate_Manual() {
    BridgeUnderWater::instance().Enable();
    RigidbodiesVisibleAboveWaterBed::instance().Enable();

    const engine::Vector3 origin = GetTransform().Position();
    GlDrawer::SetOffset(origin);
    settings.CacheValuesForFrame(timeElapsed);
    // With the caches switched off they are emptied at the start of each step, so no contact data
    // carries over from the step before.
    if (!settings.debug_useCollisionCaches) persistentCache->Clear();
    GlDrawer::Clear();
    for (IWorldListener* listener : worldListeners) listener->BeforeStep();
    Timer::Begin(TimerId::WorldStep);
    TriggerManager::instance().UpdateOverlapChecks(*this);

    AddRemoveWorldObjects();
    ProcessDirtyEdges();
    Validate();
    MoveHydraulics();
    for (const auto& action : actions) action->Execute();
    Validate();
    if (updateNodePositionsFromEditor) WorldSyncUtil::FixedUpdateFromSceneNodes(nodeHandles, origin);

    Step_ResizeAndInitNodeEdgeBody_AndMapEdgesToMotions();
    Timer::Begin(TimerId::Collide);
    FindContacts();
    Timer::Split(TimerId::Solve);
    Solve();
    Timer::End(TimerId::Solve);
    UpdateStress();
    Step_ExportNodeEdgeBody_AndBreakEdges();
    FreezeNodesAndRigidbodiesOutsideOfBroadphase();
    Step_ExportTransformsToShapes();
    WorldSyncUtil::FixedUpdateSceneEdges(*this);
    for (const auto& action : actions) action->LateExecute();
    Validate();
    Timer::End(TimerId::WorldStep);

    // The clock moves on only after the step, so CacheValuesForFrame above worked with the time at
    // the start of the step, while the AfterWorldFixedUpdate listeners already see the new time
    // and frame count.
    timeElapsed += engine::Time::FixedStep;
    frameCount++;
    lastFixedUpdateTime = engine::Time::FixedNow();
    for (IWorldListener* listener : worldListeners) listener->AfterWorldFixedUpdate();
    Validate();
    // The callback is taken out of the member before it runs, so it runs once, and it may set
    // afterNextStep again for the following step without that being wiped.
    if (afterNextStep) std::exchange(afterNextStep, nullptr)();
}

// Only reports: a fault is logged and the step goes on. It does nothing unless
// runValidationChecksEveryFrame is set.
void World::Validate() {
    if (!runValidationChecksEveryFrame) return;
    const std::string fault = WorldValidator::ValidateNodesAndEdges(*this);
    if (!fault.empty()) engine::LogError("The physics world is inconsistent: " + fault);
}

void World::ProcessDirtyEdges() {
    TakeDirtyEdges(m_TakenDirtyEdges);
    for (const EdgePtr& edge : m_TakenDirtyEdges) {
        // An edge may have left the world after it was marked dirty, and then it has no solver
        // data to refresh.
        if (!edge->isAddedToWorld()) continue;
        edge->CacheVirtualMassAndSolverStiffness();
        edge->CacheCollisionDataForEdge(settings.nodeToMotionVelocityMultiplier);
        if (edge->shapeHandleIndex.isValid())
            edge->shapeHandleIndex.Get().CacheTransform2(settings.nodeToMotionVelocityMultiplier);
        // A disabled edge stays in the solver but must not pull on its nodes. This comes after the
        // caching calls so that a frozen edge that is marked dirty again still ends with zero
        // stiffness and damping.
        if (!edge->isEnabled) edge->solverEdge().stiffness = edge->solverEdge().damping = 0.0f;
    }
    m_TakenDirtyEdges.clear();
}

void World::MoveHydraulics() {
    if (!hydraulicController) return;
    for (const EdgePtr& edge : hydraulicController->FixedUpdate_Manual(settings.frameDeltaTime))
        AddDirtyEdge(*edge);
    // The edges that hydraulics changed are processed at once. Otherwise they would wait for the
    // next step's ProcessDirtyEdges, and this step would be solved with old values.
    ProcessDirtyEdges();
}

void World::Step_ResizeAndInitNodeEdgeBody_AndMapEdgesToMotions() {
    // Keeps the positions from before the solve. The write goes straight through the data pointer,
    // so oldNodePositions must already have room for every solver node.
    for (int i = 0; i < solverNodesAL.Count(); i++) oldNodePositions.Data()[i] = solverNodesAL.Data()[i].pos;

    const float deltaTime = settings.deltaTimeForVelocityEdge;
    // Turns each edge's force limit into the solver's impulse limit by multiplying with the
    // squared time step. With a step of 0.01 and a limit of 5000 this gives 0.0001 * 5000 = 0.5.
    for (size_t i = 0; i < solverEdges.size(); i++)
        solverEdges[i].maxImpulsePerIntegration = deltaTime * deltaTime * maxEdgeForces[i];

    // Copied afresh in the order of bodyStates. Step_ExportNodeEdgeBody_AndBreakEdges copies the
    // motions back in the same order, so bodies must not be added or removed in between.
    solverMotionsAL.Clear();
    for (const RigidbodyState& body : bodyStates) solverMotionsAL.Add(body.motion);

    for (const auto& joint : joints) joint->PrepForSolving(settings);
    for (const auto& anchor : dynamicAnchorJoints) anchor->PrepForSolving(settings);
    if (hydraulicController) hydraulicController->PrepForSolving();
}

// The search region reaches beyond the bounds at which objects are frozen, so something that has
// just crossed the bounds is still inside it.
Kelo::Math::Bounds2 World::BroadphaseRegion() const {
    Kelo::Math::Bounds2 region = bounds;
    region.Expand(100.0f);
    return region;
}

// Narrows down the contacts in two passes: the broadphase collects pairs that might touch, with
// trigger pairs in a list of their own, and DetectCollisions then works out the real contacts from
// the first list.
void World::FindContacts() {
    collide->collisionTolerance = settings.collisionTolerance;
    collide->maxContactPointDistance = settings.maxContactPointDistance;
    m_Broadphase->collisionTolerance = settings.collisionTolerance;

    m_BroadphasePairs.Clear();
    m_AabbTriggerPairs.Clear();
    m_Broadphase->FindPotentialPairs(
        collide->shapeHandles.Data(), collide->shapeHandles.Count(), collide->filter, BroadphaseRegion(),
        m_BroadphasePairs, m_AabbTriggerPairs, settings.frameDeltaTime / settings.deltaTimeForVelocity);
    for (IStepListener* listener : stepListeners) listener->AfterBroadphase(*m_Broadphase);

    // Caches of changed shapes are dropped before the pairs are matched with caches, so that no
    // pair picks up stale data. Clearing the list afterwards keeps the same shapes from being
    // dropped again next step.
    persistentCache->InvalidateCaches(collide->invalidateShapeIndices);
    collide->invalidateShapeIndices.clear();
    PersistentCollisionCache::SortPairs(m_BroadphasePairs);
    persistentCache->UpdateCachesForPairs(m_BroadphasePairs);
    GatherSegmentMotions({m_BroadphasePairs.begin(), m_BroadphasePairs.end()});

    // Each pair has two points at most, so the search for contacts never has to grow the list.
    m_CollisionOutput->Clear();
    // Rounds the capacity up to a multiple of 32, so that a few more pairs do not cause a new
    // allocation each step. For 20 pairs, maxContacts is 40 and (40 + 31) / 32 * 32 gives 64.
    const int maxContacts = 2 * m_BroadphasePairs.Count();
    if (m_CollisionOutput->collisionInfos.Capacity() < maxContacts)
        m_CollisionOutput->collisionInfos.SetCapacityMore((maxContacts + 31) / 32 * 32);

    // The input only points into the shape, node and motion arrays, so none of them may grow or
    // shrink until DetectCollisions is done.
    const WorldCollisionInput input{collide->shapeHandles.Data(), &m_BroadphasePairs,
                                    &persistentCache->caches, solverNodesAL.Data(), solverMotionsAL.Data()};
    FastTriggerManager::DetectOverlaps(input, m_AabbTriggerPairs);
    collide->DetectCollisions(input, *m_CollisionOutput, settings);
}

// Hands the solver views of the world's own arrays, so its results appear there directly and the
// later stages read them without a copy. Without a hydraulic controller the solver gets a null
// pointer for hydraulics.
void World::Solve() {
    FastList<CollisionInfo>& contacts = m_CollisionOutput->collisionInfos;
    Kelo::Physics::Solver::Solve({.nodes = {solverNodesAL.begin(), solverNodesAL.end()},
                                  .edges = solverEdges,
                                  .motions = {solverMotionsAL.begin(), solverMotionsAL.end()},
                                  .numBodies = static_cast<int>(bodies.size()),
                                  .segments = segmentMotionRefs,
                                  .dynamicAnchors = dynamicAnchorStates,
                                  .joints = jointStates,
                                  .collisions = {contacts.begin(), contacts.end()},
                                  .settings = settings,
                                  .hydraulics = hydraulicController ? &hydraulicsInSolver : nullptr,
                                  .areEdgesBreakable = areEdgesBreakable,
                                  .schedule = m_EdgeSchedule.get()});
    // Comes after the solve, because the caches are to take over the contacts as the solver left
    // them.
    persistentCache->UpdateCachesFromCollisionInfos_Rigidbodies(contacts, m_CollisionOutput->collisionEvents,
                                                                settings.deltaTimeForVelocity);
    for (IStepListener* listener : stepListeners) listener->AfterSolve({contacts.begin(), contacts.end()});
}

// Works out how close the bridge is to breaking, where 1 is the breaking point. It must run
// between Solve and the export stage, which uses the value to decide whether to look for broken
// edges.
void World::UpdateStress() {
    maxMomentaryStressNormalized =
        Kelo::Physics::Solver::CheckImpulseAccumulatorsForBreakage(solverEdges, settings, areEdgesBreakable);
    // Raises the stress to the breaking point so that the export stage does not return early and
    // miss these edges.
    if (TriggerManager::instance().areNewEdgesBroken) maxMomentaryStressNormalized = 1.0f;
    // Holds peaks and lets them fall by one unit per second of simulated time, but never below the
    // current stress. With a step of 0.02, a smoothed value of 0.9 and a current stress of 0.4
    // give 0.88.
    maxMomentaryStressNormalizedSmoothed = std::max(
        maxMomentaryStressNormalizedSmoothed - engine::Time::FixedStep, maxMomentaryStressNormalized);
}

void World::Step_ExportNodeEdgeBody_AndBreakEdges() {
    // First all bodies take over what the solver has worked out, because the listeners that are told of a
    // break may add and remove some. Road pieces follow their nodes later, in Step_ExportTransformsToShapes.
    const Motion* motions = solverMotionsAL.Data();
    for (RigidbodyState& body : bodyStates) {
        // The old pose must be saved before the new motion overwrites it.
        body.oldCom = body.motion.com;
        body.oldAngle = body.motion.angle;
        body.motion = *motions++;
    }

    if (!areEdgesBreakable || maxMomentaryStressNormalized < 1.0f) return;
    // Broken edges are gathered before any is removed, because breaking one can change the arrays
    // this loop walks through.
    for (size_t i = 0; i < solverEdges.size(); i++)
        if (solverEdges[i].isBroken) m_BrokenEdges.push_back(edgeHandles[i]);
    for (const EdgePtr& edge : m_BrokenEdges) BreakEdge(edge);
    m_BrokenEdges.clear();
}

// Removes the edge only if every listener agrees. After a refusal the broken mark is cleared, so
// the edge stays in use.
void World::BreakEdge(EdgePtr edge) {
    const bool canRemove = AskToBreakEdge(*edge);
    // A listener may have removed the edge itself while it was being asked, so there may be
    // nothing left to do.
    if (!edge->isAddedToWorld()) return;
    if (canRemove)
        RemoveBrokenEdge(edge);
    else
        edge->solverEdge().isBroken = false;
}

bool World::AskToBreakEdge(EdgeHandle& edge) {
    bool canRemove = true;
    // The &= calls every listener even after one has refused, so all of them hear of the break.
    // With no listeners the edge may go.
    for (IEdgeBreakListener* listener : edgeBreakListeners) canRemove &= listener->OnEdgeBroken(edge);
    return canRemove;
}

void World::RemoveBrokenEdge(EdgePtr edge) {
    ASSERT(edge->world == this);
    // Both end nodes are dealt with while the edge still belongs to the world. It is then taken
    // out of the world before it is destroyed.
    ModifyShapeOfNode(*edge->node0);
    ModifyShapeOfNode(*edge->node1);
    RemoveEdge(edge);
    DestroyEdge(*edge);
}

namespace {

// What has left the world's bounds stays where it is, and nothing touches it any more.
void Freeze(Kelo::Physics::EdgeHandle& edge) {
    // The flag makes the freeze last: ProcessDirtyEdges zeroes the stiffness again for any edge
    // that is not enabled.
    edge.isEnabled = false;
    edge.solverEdge().stiffness = edge.solverEdge().damping = 0.0f;
    if (edge.shapeHandleIndex.isValid()) edge.shapeHandleIndex.Get().layer = Layer::CollideNothing;
}

void Freeze(Kelo::Physics::NodeHandle& node) {
    node.SetKinematic(true);
    node.isEnabled = false;
    // Everything attached to the node freezes too, even an edge whose other end is still within
    // the bounds.
    for (const Kelo::Physics::EdgePtr& edge : node.edges) Freeze(*edge);
    for (const Kelo::Physics::EdgePtr& pin : node.pins) Freeze(*pin);
}

void Freeze(Rigidbody& body) {
    // Mass and inertia of zero mean that forces no longer move the body. Its velocity has to be
    // cleared as well, or it would go on drifting.
    body.SetMass(0.0f);
    body.SetInertia(0.0f);
    body.motion().SetZeroVelocity();
    for (ShapeHandleIndex shape : body._shapeHandleIndices) shape.Get().layer = Layer::CollideNothing;
}

}  // namespace

// Removes the node instead of freezing it, since a position that is not a number is of no use to
// its neighbours. Nodes without a scene counterpart are logged as internal.
void World::RemoveExploded(NodePtr node) {
    const Node* sceneNode = node->sceneNodeComponent;
    engine::LogWarning("Node exploded to infinity: " +
                       (sceneNode ? sceneNode->Object().name : std::string("(internal)")));
    RemoveAndDestroyNode(node);
}

void World::FreezeNodesAndRigidbodiesOutsideOfBroadphase() {
    // Counts down because RemoveExploded takes entries out of the array, and the indices still to
    // be visited must stay valid.
    for (int i = solverNodesAL.Count(); i-- > 0;) {
        const SolverNode& node = solverNodesAL.Data()[i];
        if (bounds.Contains(node.pos)) continue;
        // The squared length is NaN as soon as one coordinate is, so one test covers both. An
        // infinite position is not NaN, and such a node is frozen instead.
        if (std::isnan(node.pos.sqrMagnitude()))
            RemoveExploded(nodeHandles[i]);
        else if (node.invMass != 0.0f)
            Freeze(*nodeHandles[i]);
    }
    for (size_t i = bodies.size(); i-- > 0;) {
        const Motion& motion = bodyStates[i].motion;
        // A zero inverse mass marks a body that cannot move, which leaves out fixed bodies and
        // those frozen earlier.
        if (motion.invMass != 0.0f && !bounds.Contains(motion.com)) Freeze(*bodies[i]);
    }
}

// Moves the collision shapes to where the solver left their owners: first shapes that belong to
// nodes, then road pieces, then the shapes of bodies. It runs after breaking and freezing, so
// shapes of removed objects are no longer touched.
void World::Step_ExportTransformsToShapes() {
    const float multiplier = settings.nodeToMotionVelocityMultiplier;
    for (ShapeHandle& shape : collide->shapeHandles) {
        if (shape.nodeIdx < 0 || !shape.shape) continue;
        const SolverNode& node = solverNodesAL.Data()[shape.nodeIdx];
        shape.t2.position = node.pos;
        shape.fastLinearVel = node.vel * multiplier;
    }
    // The three lists are matched by index: entry i of each describes the same road piece.
    for (size_t i = 0; i < edgesWithMotions.size(); i++)
        edgesWithMotions[i]->shapeHandleIndex.Get().FollowNodes(solverNodesAL.Data(), segmentMotionRefs[i],
                                                                segmentMotions[i], multiplier);
    for (const auto& body : bodies) {
        RigidbodyState& record = body->state();
        // The transform has to be refreshed from the new motion before the shapes below copy it.
        record.CacheTransform2();
        body->PostFixedUpdate_Manual();
        for (ShapeHandleIndex index : body->_shapeHandleIndices) {
            ShapeHandle& shape = index.Get();
            shape.t2 = record.t2;
            shape.fastLinearVel = record.motion.linVel;
        }
    }
}

}  // namespace KeloPhysics
