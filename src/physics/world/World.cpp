/*
 * Runs the world from the engine's callbacks, tells where to draw nodes between two steps, and
 * takes everything out again. Created fills `settings`, which the later callbacks read. Steps come
 * either from FixedUpdate or from LateUpdate, as forceOneSimulationStepPerFrame decides, and from
 * neither while isPlaying is false. Clear and Destroyed both empty the world through RemoveAll,
 * but Clear keeps the listeners for the next run, while Destroyed drops them first.
 */
#include "physics/world/World.h"

#include "engine/content/FieldValues.h"
#include "engine/core/Assert.h"
#include "engine/core/Time.h"
#include "engine/platform/Window.h"
#include "foundation/ColorEx.h"
#include "foundation/Registry.h"
#include "physics/bodies/EdgeHandle.h"
#include "physics/bodies/Joint.h"
#include "physics/bodies/Node.h"
#include "physics/bodies/NodeHandle.h"
#include "physics/bodies/Rigidbody.h"
#include "physics/collision/Collide.h"
#include "physics/collision/FastAabbTrigger.h"
#include "physics/collision/OneAxisSweepAndPrune.h"
#include "physics/collision/PersistentCollisionCache.h"
#include "physics/debug/PerformanceTimerDisplay.h"
#include "physics/glue/Edge.h"
#include "physics/glue/TriggerManager.h"
#include "physics/glue/WorldSyncUtil.h"
#include "physics/glue/listeners/UberCollisionListener.h"
#include "physics/joints/DynamicAnchorJoint.h"
#include "physics/joints/HydraulicController.h"
#include "physics/math/GlDrawer.h"
#include "physics/solver/EdgeSchedule.h"
#include "physics/world/Action.h"
#include "physics/world/IWorldListener.h"

namespace KeloPhysics {

using Common::Base2::Registry;
using Kelo::Physics::Scene::WorldSyncUtil::LateUpdateSceneEdges;
using Kelo::Physics::Scene::WorldSyncUtil::NonFixed_UpdateSceneNodes;

FIELDS_OF(World, solverSettings, areEdgesBreakable, isPlaying, fastForwardToFrame, showNodes, showEdges,
          runValidationChecksEveryFrame, updateNodePositionsFromEditor, debug_freezeVehicleAfterFlip,
          useAlternativeStrengthSettings, onlyDisableShapesInsteadOfRemovingThem, fixEdgeDirectionality)

World::World()
    : collide(std::make_unique<Collide>()),
      persistentCache(std::make_unique<PersistentCollisionCache>()),
      m_Broadphase(std::make_unique<OneAxisSweepAndPrune>()),
      m_CollisionOutput(std::make_unique<WorldCollisionOutput>()),
      m_EdgeSchedule(std::make_unique<Kelo::Physics::Solver::EdgeSchedule>()) {}

// Defined here, where the types behind the unique_ptr members are complete, which their deletion
// needs.
World::~World() = default;

void World::Created() {
    if (solverSettings) settings = *solverSettings;
    // The engine's step replaces whatever the shipped settings hold, so that simulated time and
    // engine time advance alike.
    settings.frameDeltaTime = engine::Time::FixedStep;
    collide->onlyDisableShapesInsteadOfRemovingThem = onlyDisableShapesInsteadOfRemovingThem;
}

void World::Started() {
    if (!settings.unlockFramerate) return;
    engine::Window::SetVerticalSync(false);
    engine::Window::SetFrameRate(1000);
}

// The lists are emptied first, so the listeners in them hear nothing of the removals that
// RemoveAll makes.
void World::Destroyed() {
    nodeListeners.clear();
    edgeListeners.clear();
    edgeBreakListeners.clear();
    shapeListeners.clear();
    actionListeners.clear();
    worldListeners.clear();
    stepListeners.clear();
    hydraulicListeners.clear();
    RemoveAll();
    collide.reset();
    persistentCache.reset();
}

void World::OnValidate() {
    settings.frameDeltaTime = engine::Time::FixedStep;
    // Edges keep a strength worked out earlier, which would be outdated after a change of settings
    // or material.
    for (const EdgePtr& edge : edgeHandles) edge->UpdateCachedStrength();
}

void World::DrawGizmos() const {
    using Viewers::GlDrawer;
    if (!showNodes && !showEdges) return;
    GlDrawer::SetColor(Common::Extension::ColorEx::amber);
    for (const float margin : {0.0f, 1.0f})
        GlDrawer::DrawWireSquareXY(engine::Vector3(bounds.center()),
                                   engine::Vector3(bounds.size() + Kelo::Math::Vec2::one * margin));
}

void World::FixedUpdate() {
    if (settings.forceOneSimulationStepPerFrame || !isPlaying) return;
    FixedUpdate_Manual();
    // The step above counts too: with frameCount at 10 and a target of 100, this call takes 1 + 89
    // steps. A target that is already reached adds none.
    while (frameCount < fastForwardToFrame) {
        FixedUpdate_Manual();
        Utils::Timer::Clear();
    }
}

void World::LateUpdate() {
    if (settings.forceOneSimulationStepPerFrame && isPlaying) FixedUpdate_Manual();
    if (showNodes || showEdges) {
        NonFixed_UpdateSceneNodes(nodeHandles, GetTransform().Position());
        LateUpdateSceneEdges(edgeHandles, showEdges);
    }
    for (IWorldListener* listener : worldListeners) listener->AfterWorldFrameUpdate();
}

float World::currentFractionOfFixedFrame() const {
    const float fraction = engine::Time::FractionOfFixedStep(), fixedNow = engine::Time::FixedNow();
    if (fixedNow == lastFixedUpdateTime) return fraction;
    // Engine steps in which the world did not move count in full. With a step of 0.02, the world's
    // last step at 1.00, a fixed time of 1.02 and a fraction of 0.25, the result is 1.25.
    // SmoothNodePosition does not clamp, so it then goes past `to`.
    return (fixedNow - lastFixedUpdateTime) / engine::Time::FixedStep + fraction;
}

// With this formula, a node at rest is drawn exactly where it is. Mixing `from` and `to` by shares would
// round, and anchors, which begin the next run where they were drawn, would creep from run to run.
Kelo::Math::Vec2 World::SmoothNodePosition(int nodeIdx, float fraction) const {
    ASSERT(nodeIdx >= 0 && nodeIdx < solverNodesAL.Count());
    const Kelo::Math::Vec2 from = oldNodePositions.Data()[nodeIdx], to = solverNodesAL.Data()[nodeIdx].pos;
    return from + (to - from) * fraction;
}

float World::timeElapsedSafe() {
    const World* world = instance();
    return world ? world->timeElapsed : 0.0f;
}

void World::Clear() {
    persistentCache->Clear();
    if (UberCollisionListener* hub = UberCollisionListener::instance()) hub->VerifyReset();
    Registry<Node>::Clear();
    Registry<Edge>::Clear();
    Registry<Rigidbody>::Clear();
    Registry<Joint>::Clear();
    Registry<Action>::Clear();
    Registry<DynamicAnchorJoint>::Clear();

    // Noted now, because RemoveAll empties both lists. The objects are destroyed only after their
    // components have left the world.
    std::vector<engine::Ref<engine::SceneObject>> leftovers;
    for (const auto& body : bodies) leftovers.emplace_back(&body->Object());
    for (const auto& action : actions) leftovers.emplace_back(&action->Object());
    RemoveAll();
    for (const auto& object : leftovers)
        if (object) object->Destroy();
    // Destroying the objects makes their components ask to leave. Settling that here keeps the
    // requests out of the next run's first step.
    AddRemoveWorldObjects();
    if (hydraulicController) hydraulicController->Clear();

    timeElapsed = 0.0f;
    frameCount = 0;
    // Otherwise currentFractionOfFixedFrame would also count the time since the old run's last
    // step.
    lastFixedUpdateTime = engine::Time::FixedNow();
    for (IWorldListener* listener : worldListeners) listener->AfterWorldCleared();
    collide->Clear();
    Viewers::GlDrawer::Clear();
    Utils::PerformanceTimerDisplay::Clear();
    maxMomentaryStressNormalizedSmoothed = 0.0f;
    Kelo::Physics::Gameplay::TriggerManager::instance().Clear();
}

// Takes everything out at once. Components that were only destroyed would leave with the next step, and that
// belongs to the next run already.
void World::RemoveAll() {
    // Each loop relies on the Remove call to take the last entry off its list; otherwise it would
    // not end. The list is read afresh every time, as one removal may take others along. The
    // copied pointer keeps the handle alive after the list has let go of it.
    while (!edgeHandles.empty()) {
        const EdgePtr edge = edgeHandles.back();
        RemoveEdge(edge);
        DestroyEdge(*edge);
    }
    while (!nodeHandles.empty()) {
        const NodePtr node = nodeHandles.back();
        RemoveNode(node);
        NodeHandle::DestroyNode(node);
    }
    while (!joints.empty()) RemoveJoint(*engine::StrongRef(joints.back()));
    while (!dynamicAnchorJoints.empty())
        RemoveDynamicAnchorJoint(*engine::StrongRef(dynamicAnchorJoints.back()));
    while (!actions.empty()) RemoveAction(*engine::StrongRef(actions.back()));
    while (!bodies.empty()) RemoveBody(*engine::StrongRef(bodies.back()));
    while (!fastTriggers.empty()) RemoveFastTrigger(*fastTriggers.back());
}

}  // namespace KeloPhysics
