/*
 * Takes a bridge through one phase at a time, with m_Stage saying how far it has come. Activate
 * leaves a request, which the next FixedUpdate_Manual turns into StartPhase: joints are untied but
 * stay pinned. UpdateDisconnecting counts m_PinStrength down until StartMoving releases the
 * pistons, and MonitorHydraulics waits for them to rest before EndPhase passes the turn to the
 * next set. PrepForSolving hands pistons and pins to the solver as edge indices, so it has to
 * follow FixedUpdate_Manual within a step.
 */
#include "physics/joints/HydraulicController.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/core/Assert.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/platform/Input.h"
#include "physics/bodies/EdgeHandle.h"
#include "physics/bodies/EdgeMaterial.h"
#include "physics/bodies/Node.h"
#include "physics/bodies/NodeHandle.h"
#include "physics/glue/CollisionLayerManager.h"
#include "physics/glue/Edge.h"
#include "physics/joints/Hydraulics.h"
#include "physics/joints/IHydraulicListener.h"
#include "physics/world/VerletEditor.h"
#include "physics/world/World.h"

// The phases of a bridge with hydraulics. NodeMerging.cpp has the code that joins parts again.
namespace Kelo::Physics {

using KeloPhysics::Edge;
using KeloPhysics::Node;
using KeloPhysics::NodePart;
using KeloPhysics::Part;
using KeloPhysics::World;

FIELDS_OF(HydraulicController::Set, hydraulicEdges, nodeParts)
FIELDS_OF_DERIVED(HydraulicController, ListenerBase, sets, nodeMergeTolerance, minDurationHydraulicsMovement,
                  earlyMergePinsAreRopes, mergeConfig, activeHydraulicsMaterialOverride,
                  smoothViaImpulseLimit, smoothingTime, spacebarActivates)

HydraulicController* HydraulicController::instance() {
    const World* world = World::instance();
    return world ? world->hydraulicController : nullptr;
}

void HydraulicController::Enabled() {
    ListenerBase::Enabled();
    mergeConfig.maxMergeDistance = nodeMergeTolerance;
    if (World* world = World::instance()) world->hydraulicController = this;
}

void HydraulicController::Disabled() {
    ListenerBase::Disabled();
    World* world = World::instance();
    // Another controller may have taken the place since, and that one has to stay.
    if (world && world->hydraulicController == this) world->hydraulicController = nullptr;
}

void HydraulicController::Update() {
    if (spacebarActivates && !IsMoving() && engine::Input::WentDown(engine::KeyCode::Space)) Activate(-1);
}

void HydraulicController::Activate(int setIndex) {
    // Refuses an index past the end, and everything while there are no sets, because currentSet()
    // needs a valid index later. With two sets, 2 is refused, while -1 keeps the current index.
    if (setIndex >= static_cast<int>(sets.size()) || sets.empty()) return;
    if (setIndex >= 0) m_CurrentSetIndex = setIndex;
    m_IsActivationRequested = true;
    // Set here and not only in StartPhase, so that IsMoving() is true before the next step comes.
    m_Stage = Stage::DisconnectingNodes;
}

// Compares two energies, in joules: the work of the pistons (force times way; tension, which is positive,
// holds against a piston that gets shorter) and that of lifting the bridge. Parts that sink count like those
// that rise, because where a weak bridge falls, its pistons only hold against the fall.
bool HydraulicController::IsBridgeResisting() const {
    // Measured when the first piece broke: drawbridges whose halves were tied together reached 1.43 and more,
    // and nine of ten bridges that were too weak anyway stayed below 1.35.
    constexpr float ClearlyMore = 1.35f;
    const World& world = *World::instance();
    float work = 0.0f;
    for (const HydraulicsPtr& piston : m_MovingHydraulics) {
        const Solver::SolverEdge& record = piston->edge->solverEdge();
        // lengthVelocity is the change in length per integration, so 0.001 m in each of 20
        // integrations makes a way of 0.02 m.
        const float way =
            record.lengthVelocity * static_cast<float>(world.settings.numEdgeIntegrationsPerFrame);
        // A piston that gets shorter by 0.02 m against a tension of 1000 N has a way of -0.02, and
        // the minus sign turns that into 20 J of work done.
        work -= record.GetLastFrameForce(world.settings) * way;
    }
    float lifting = 0.0f;
    for (int i = 0; i < world.solverNodesAL.Count(); i++) {
        const Solver::SolverNode& node = world.solverNodesAL.Data()[i];
        // An inverse mass of 0 marks a node that can't be moved. It takes no work, and the
        // division below would fail on it.
        if (node.invMass == 0.0f) continue;
        const float rise = node.pos.y - world.oldNodePositions.Data()[i].y;
        lifting += world.settings.gravityMagnitude / node.invMass * std::fabs(rise);
    }
    return work > ClearlyMore * lifting;
}

void HydraulicController::SelectNextSet() {
    // Wraps around: of three sets, index 2 is followed by 0.
    if (!sets.empty()) m_CurrentSetIndex = (m_CurrentSetIndex + 1) % static_cast<int>(sets.size());
}

const std::vector<EdgePtr>& HydraulicController::FixedUpdate_Manual(float frameDeltaTime) {
    mergeConfig.maxMergeDistance = nodeMergeTolerance;
    // The exchange clears the request, so one call of Activate starts one phase. The new phase
    // then takes its first step of disconnecting right below.
    if (std::exchange(m_IsActivationRequested, false)) StartPhase();
    if (m_Stage == Stage::DisconnectingNodes)
        UpdateDisconnecting();
    else if (m_Stage == Stage::MovingHydraulics)
        MonitorHydraulics(frameDeltaTime);

    m_DirtyEdges.clear();
    // Runs in every stage, so pistons still travelling from an interrupted phase go on while the
    // pins of the new one give way.
    for (const HydraulicsPtr& piston : m_MovingHydraulics) {
        piston->UpdateHydraulics(frameDeltaTime);
        if (piston->currentSpeed != 0.0f) m_DirtyEdges.push_back(piston->edge);
    }
    return m_DirtyEdges;
}

// Unties the joints that split in this phase. Their pins hold for a moment longer, see UpdateDisconnecting.
void HydraulicController::StartPhase() {
    if (!std::exchange(m_DidExpandNodePartsInSets, true)) ExpandNodePartsInSets();

    std::vector<EdgePtr> removed;
    const std::vector<EdgePtr> pins = KeloPhysics::VerletEditor::SeparateSplitNodeParts(
        ClustersToDisconnect(), *World::instance(), removed);
    // Pins that now give way may be ropes from a phase that was interrupted. They must leave this
    // list, or they would be handled as ropes and as weakened pins at once.
    std::erase_if(m_EarlyMergeRopePins, [&pins](const EdgePtr& pin) {
        return !pin->isAddedToWorld() || std::find(pins.begin(), pins.end(), pin) != pins.end();
    });
    // Appended, because pins of an interrupted phase may still be giving way. The countdown starts
    // again at 1 for them too.
    m_WeakenedPins.insert(m_WeakenedPins.end(), pins.begin(), pins.end());
    m_PinStrength = 1.0f;

    if (activeHydraulicsMaterialOverride) {
        for (const Edge* edge : currentSet().hydraulicEdges)
            if (edge && edge->handle) edge->handle->OverrideMaterial(activeHydraulicsMaterialOverride);
    }
    m_Stage = Stage::DisconnectingNodes;
}

// Replaces an entry for all parts of a joint by one for each part, which is possible once joints were split.
void HydraulicController::ExpandNodePartsInSets() {
    for (Set& set : sets) {
        // Collected in a second list, since one entry can become several and the loop must not
        // change what it runs over. An entry for all of A, B and C becomes three.
        std::vector<NodePart> expanded;
        for (const NodePart& entry : set.nodeParts) {
            if (!entry.node) continue;
            if (entry.part != Part::All) {
                expanded.push_back(entry);
                continue;
            }
            for (Part part : World::GetNodeParts(*entry.node)) expanded.push_back({entry.node, part});
        }
        set.nodeParts = std::move(expanded);
    }
}

// Makes one cluster for each entry of the current set whose node is in the world. The nodes of a
// cluster come loose together: at a splittable anchor with the parts A, B and C, an entry for A
// gives the cluster of B and C.
std::vector<std::vector<NodePtr>> HydraulicController::ClustersToDisconnect() {
    std::vector<std::vector<NodePtr>> clusters;
    for (const NodePart& entry : currentSet().nodeParts) {
        if (!entry.node || !entry.node->isAddedToWorld()) continue;
        const NodePtr& own = entry.node->handle;
        std::vector<NodePtr>& cluster = clusters.emplace_back();
        if (entry.part != Part::A || !own->isSplittableAnchor) {
            cluster.push_back(own);
            continue;
        }
        // The part at an anchor never moves. It comes loose when all others leave it together.
        for (const Node* part : entry.node->newSplitParts_forHydraulicsOnly)
            if (part && part->isAddedToWorld() && part->handle != own) cluster.push_back(part->handle);
    }
    return clusters;
}

void HydraulicController::UpdateDisconnecting() {
    const float oldStrength = m_PinStrength;
    // With a step of 0.02 s and a smoothingTime of 0.5 s, the strength falls by 0.04 in each step.
    // Without pins there is nothing to wait for, and the pistons start in this same step.
    m_PinStrength -= engine::Time::FixedStep / smoothingTime;
    if (m_WeakenedPins.empty() || m_PinStrength < 0.0f)
        StartMoving();
    else if (smoothViaImpulseLimit)
        WeakenPins(m_PinStrength / oldStrength);
}

// Pins give way in two stages, so that the bridge doesn't jump. In the first tenth of smoothingTime, they no
// longer pull the parts to one spot, and only keep them at the same speed. Then each pin can bear less and
// less of the load that it had: its limit falls by `ratio` in every step, spread over the integrations.
void HydraulicController::WeakenPins(float ratio) {
    const SolverSettings& settings = World::instance()->settings;
    const bool isLimitFalling = m_PinStrength <= 0.9f;
    // The solver gets the root of the step's ratio: for 0.92 and 10 integrations, about 0.9917,
    // which multiplied ten times gives 0.92 again.
    m_PinRatioPerIntegration =
        isLimitFalling ? engine::Pow(ratio, 1.0f / static_cast<float>(settings.numEdgeIntegrationsPerFrame))
                       : 1.0f;
    const float deltaTime = settings.deltaTimeForVelocityEdge;
    for (const EdgePtr& pin : m_WeakenedPins) {
        if (!pin->isAddedToWorld()) continue;
        Solver::SolverEdge& record = pin->solverEdge();
        if (!isLimitFalling) {
            record.stiffness = 0.0f;
        } else if (std::isinf(pin->maxForce())) {
            // A pin without a limit starts from the load that it bears now. Since the solver
            // counts lengths per integration, it takes two divisions by the time to get a force:
            // 0.002 at 0.001 s gives 2000.
            pin->SetMaxForce(std::fabs(record.sumVelImpulses) / (deltaTime * deltaTime));
            record.pin_isUnbreakable = true;
        } else {
            pin->SetMaxForce(pin->maxForce() * ratio);
        }
    }
}

// The joints have come apart: removes what is left of their pins and lets the phase's pistons go.
void HydraulicController::StartMoving() {
    World& world = *World::instance();
    for (const EdgePtr& pin : m_WeakenedPins) {
        if (!pin->isAddedToWorld()) continue;
        world.RemoveEdge(pin);
        World::DestroyEdge(*pin);
    }
    m_WeakenedPins.clear();

    for (const Edge* edge : currentSet().hydraulicEdges) {
        const auto found = edge ? m_EdgeToHydraulics.find(edge->handle.get()) : m_EdgeToHydraulics.end();
        if (found == m_EdgeToHydraulics.end()) continue;
        const HydraulicsPtr& piston = found->second;
        // Activate swaps the goal, so a piston that is still travelling turns around. It must not
        // be listed twice, or it would be updated twice in each step.
        piston->Activate();
        if (std::ranges::count(m_MovingHydraulics, piston) == 0) m_MovingHydraulics.push_back(piston);
    }
    for (IHydraulicListener* listener : world.hydraulicListeners) listener->OnPhaseStart();
    m_MergeMonitor.StartMonitoring(m_MovingHydraulics, world.layerManager
                                                           ? world.layerManager->splittableNodesCopy()
                                                           : std::vector<NodePtr>());
    m_TimeInMovement = 0.0f;
    m_Stage = Stage::MovingHydraulics;
}

void HydraulicController::MonitorHydraulics(float frameDeltaTime) {
    m_TimeInMovement += frameDeltaTime;
    ShrinkLengthOfRopePins();
    m_MergeMonitor.FixedUpdate_Manual();
    // A piston released by StartMoving isn't dropped here by mistake: UpdateHydraulics runs later
    // in that same step and sets isMoving before this line first sees it.
    std::erase_if(m_MovingHydraulics, [](const HydraulicsPtr& piston) { return !piston->isMoving; });
    // If the pistons rest after 0.6 s and the minimum is 1 s, the phase goes on watching for parts
    // that meet during the other 0.4 s.
    if (!m_MovingHydraulics.empty() || m_TimeInMovement < minDurationHydraulicsMovement) return;
    m_MergeMonitor.MergeAllInProximity(nodeMergeTolerance);
    EndPhase();
}

void HydraulicController::EndPhase() {
    m_MergeMonitor.EndMonitoringAndClear();
    FinalizeRopePins();
    for (Set& set : sets) std::erase_if(set.nodeParts, [](const NodePart& entry) { return !entry.node; });
    for (const Edge* edge : currentSet().hydraulicEdges)
        if (edge && edge->handle) edge->handle->RestoreMaterial();
    // Only now, because the loop above still needs the set of the phase that ends.
    SelectNextSet();
    // Comes before the listeners are told, so that they find the controller at rest and can
    // already ask for the next phase.
    m_Stage = Stage::Inactive;

    std::vector<Node*> merged;
    for (const NodePtr& node : m_MergeMonitor.mergedNodes())
        if (Node* sceneNode = node->sceneNodeComponent) merged.push_back(sceneNode);
    for (IHydraulicListener* listener : World::instance()->hydraulicListeners)
        listener->OnPhaseComplete(merged);
}

void HydraulicController::PrepForSolving() {
    HydraulicsInSolver& inSolver = World::instance()->hydraulicsInSolver;
    inSolver.pistons.clear();
    for (const HydraulicsPtr& piston : m_MovingHydraulics) {
        ASSERT(piston->edge && piston->edge->isAddedToWorld());
        inSolver.pistons.push_back(
            {piston->edge->worldIdx, piston->deltaLengthPerIntegration, piston->deltaVelocityPerIntegration});
    }

    inSolver.weakenedPins.clear();
    inSolver.pinStrengthRatio = m_PinRatioPerIntegration;
    // Both lists were emptied before this return, so the solver doesn't go on weakening pins of an
    // earlier step.
    if (m_Stage != Stage::DisconnectingNodes || !smoothViaImpulseLimit) return;
    for (const EdgePtr& pin : m_WeakenedPins)
        if (pin->isAddedToWorld()) inSolver.weakenedPins.push_back(pin->worldIdx);
}

void HydraulicController::Clear() {
    sets.clear();
    m_CurrentSetIndex = 0;
    m_IsActivationRequested = false;
    m_DidExpandNodePartsInSets = false;
    m_Stage = Stage::Inactive;
    m_MovingHydraulics.clear();
    m_EdgeToHydraulics.clear();
    m_WeakenedPins.clear();
    m_EarlyMergeRopePins.clear();
    m_MergeMonitor.EndMonitoringAndClear();
    // Told last, when the controller is already empty. `sets` has to be filled again before
    // Activate accepts anything.
    for (IHydraulicListener* listener : World::instance()->hydraulicListeners) listener->ClearAndReset();
}

void HydraulicController::RegisterHydro(const EdgePtr& edge, const HydraulicsDefinition& define) {
    // The piston takes the edge's length at this moment as its base length, so register it before
    // anything changes that length.
    m_EdgeToHydraulics[edge.get()] = std::make_shared<Hydraulics>(edge, define);
}

Hydraulics* HydraulicController::GetHydro(const EdgeHandle& e) const {
    const auto found = m_EdgeToHydraulics.find(&e);
    return found == m_EdgeToHydraulics.end() ? nullptr : found->second.get();
}

void HydraulicController::RemoveFromSets(const Hydraulics& h) {
    ASSERT(h.edge);
    const Edge* edge = h.edge->sceneEdgeComponent;
    for (Set& set : sets)
        std::erase_if(set.hydraulicEdges, [edge](const auto& member) { return member.Get() == edge; });
    // No update reaches this piston any more, so its edge would keep the last rate of change.
    h.edge->solverEdge().lengthVelocity = 0.0f;
    // The map still owns the piston, which keeps `h` valid after this and lets GetHydro find it.
    std::erase_if(m_MovingHydraulics, [&h](const HydraulicsPtr& piston) { return piston.get() == &h; });
}

void HydraulicController::OnEdgeRemoved(EdgeHandle& e) {
    const auto found = m_EdgeToHydraulics.find(&e);
    if (found == m_EdgeToHydraulics.end()) return;
    // Has to leave the moving pistons before it loses its edge, which UpdateHydraulics and
    // PrepForSolving rely on.
    std::erase(m_MovingHydraulics, found->second);
    found->second->edge.reset();
    m_EdgeToHydraulics.erase(found);
}

void HydraulicController::RegisterNode_Part_Split(Node& src, Node& duplicate, Part duplicatePart) {
    for (Set& set : sets) {
        // The count is taken first, so entries added below aren't visited. When B moves to the
        // duplicate, an entry for B follows it, while one for all parts stays and gets a second
        // entry for B beside it.
        const size_t count = set.nodeParts.size();
        for (size_t i = 0; i < count; i++) {
            NodePart& entry = set.nodeParts[i];
            if (entry.node != &src) continue;
            if (entry.part == duplicatePart)
                entry.node = &duplicate;
            else if (entry.part == Part::All)
                set.nodeParts.push_back({&duplicate, duplicatePart});
        }
    }
}

// `part` is what stays at the old node. Call this after RegisterNode_Part_Split has moved the
// entries of the other parts, or they would be lost here.
void HydraulicController::ExecuteNode_Part_Verify(Node& src, Part part) {
    for (Set& set : sets) {
        std::erase_if(set.nodeParts, [&](const NodePart& entry) {
            return entry.node == &src && entry.part != Part::All && entry.part != part;
        });
    }
}

}  // namespace Kelo::Physics
