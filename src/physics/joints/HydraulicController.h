#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/core/Assert.h"
#include "physics/glue/listeners/ListenerBase.h"
#include "physics/joints/NodeMergeMonitor.h"
#include "physics/joints/NodePart.h"
#include "physics/world/IEdgeListener.h"

namespace KeloPhysics {
class Edge;
struct EdgeMaterial;
}  // namespace KeloPhysics

namespace Kelo::Physics {

struct Hydraulics;
struct HydraulicsDefinition;

// Runs the phases of a bridge with hydraulics. In each phase, some parts of split joints come loose, then the
// pistons travel to their other length, and parts that meet again are joined. While the controller is
// enabled, the world calls it in every step.
class HydraulicController : public Scene::ListenerBase, public IEdgeListener {
    FIELDS(HydraulicController)
    enum class Stage { Inactive, DisconnectingNodes, MovingHydraulics };

    // One phase: the pistons that it moves, and the parts of joints that it sets loose.
    struct Set {
        FIELDS(Set)
        std::vector<engine::Ref<KeloPhysics::Edge>> hydraulicEdges;
        std::vector<KeloPhysics::NodePart> nodeParts;
    };
    std::vector<Set> sets;  // filled before a run

    float nodeMergeTolerance = 0.1f;             // metres; parts that stop closer than this are joined
    float minDurationHydraulicsMovement = 1.0f;  // seconds that a phase takes at least
    bool earlyMergePinsAreRopes = true;          // parts that meet while pistons move may still come closer
    NodeMergeConfig mergeConfig;
    // What pistons are made of while they move. If null, they keep their own material.
    std::shared_ptr<const KeloPhysics::EdgeMaterial> activeHydraulicsMaterialOverride;
    bool smoothViaImpulseLimit = true;  // the pins between the parts give way little by little
    float smoothingTime = 0.5f;         // seconds from the start of a phase until the pins are gone
    bool spacebarActivates = true;

    static HydraulicController* instance();

    void Enabled() override;
    void Disabled() override;
    void Update() override;

    // Starts a phase with the next step, even while another one is running. `setIndex` is its index in
    // `sets`; below 0, the phase whose turn it is starts.
    void Activate(int setIndex);
    bool IsMoving() const { return m_Stage != Stage::Inactive; }
    // Whether the pistons did clearly more work in the last step than it takes to move the bridge's weight.
    bool IsBridgeResisting() const;
    Stage currentStage() const { return m_Stage; }
    int currentSetIndex() const { return m_CurrentSetIndex; }
    void SelectNextSet();

    // Called by the world in every step. FixedUpdate_Manual moves the phase on and returns the edges whose
    // length is changing. PrepForSolving fills the world's `hydraulicsInSolver` right before the solve.
    const std::vector<EdgePtr>& FixedUpdate_Manual(float frameDeltaTime);
    void PrepForSolving();
    void Clear();

    void RegisterHydro(const EdgePtr& edge, const HydraulicsDefinition& define);
    Hydraulics* GetHydro(const EdgeHandle& e) const;  // null for an edge that is no piston
    // For a piston that broke: it stops, even if its edge lives on as a piece of debris.
    void RemoveFromSets(const Hydraulics& h);

    // Called while the world splits a joint, because `sets` names parts of joints and has to follow.
    // RegisterNode_Part_Split replaces the old node by the new one where `sets` names the part that moved
    // there. ExecuteNode_Part_Verify then drops the entries for parts that are no longer at the old node.
    void RegisterNode_Part_Split(KeloPhysics::Node& src, KeloPhysics::Node& duplicate,
                                 KeloPhysics::Part duplicatePart);
    void ExecuteNode_Part_Verify(KeloPhysics::Node& src, KeloPhysics::Part part);

    // Joining parts that meet again, in NodeMerging.cpp.
    // AsyncMergeNodes pins two parts together, and all that are pinned to either of them, each to each. The
    // pin between `a` and `b` has the length `distance`, in metres. Adds all nodes that were joined to
    // `mergedNodes`.
    void AsyncMergeNodes(const NodePtr& a, const NodePtr& b, float distance,
                         std::vector<NodePtr>& mergedNodes);
    // A `distance` below 0 stands for the current distance of the nodes. Returns null when the world is full,
    // or when a node has left it.
    static EdgePtr AddPinEdge(const NodePtr& a, const NodePtr& b, float distance);

    void OnEdgeAdded(EdgeHandle&) override {}
    void OnEdgeRemoved(EdgeHandle& e) override;
    void OnEdgeDetachedFromNode(EdgeHandle&, NodeHandle&) override {}
    void OnEdgeAttachedToNode(EdgeHandle&, NodeHandle&) override {}

  private:
    Set& currentSet() {
        ASSERT(static_cast<size_t>(m_CurrentSetIndex) < sets.size());
        return sets[m_CurrentSetIndex];
    }

    void StartPhase();
    void ExpandNodePartsInSets();
    std::vector<std::vector<NodePtr>> ClustersToDisconnect();
    void UpdateDisconnecting();
    void WeakenPins(float ratio);
    void StartMoving();
    void MonitorHydraulics(float frameDeltaTime);
    void EndPhase();

    bool MergeNodesWithSinglePinOnly(const NodePtr& a, const NodePtr& b, float distance);
    static void FinalizeMergeOfBodiesByConnectedPin(const EdgeHandle& pin);
    void ShrinkLengthOfRopePins();
    void FinalizeRopePins();

    using HydraulicsPtr = std::shared_ptr<Hydraulics>;
    // To look pistons up. Never iterate over this map: its order depends on addresses.
    std::unordered_map<const EdgeHandle*, HydraulicsPtr> m_EdgeToHydraulics;
    std::vector<HydraulicsPtr> m_MovingHydraulics;
    std::vector<EdgePtr> m_DirtyEdges;

    Stage m_Stage = Stage::Inactive;
    int m_CurrentSetIndex = 0;
    bool m_IsActivationRequested = false;
    bool m_DidExpandNodePartsInSets = false;
    float m_TimeInMovement = 0.0f;

    std::vector<EdgePtr> m_WeakenedPins;
    float m_PinStrength = 0.0f;  // falls from 1 to 0 while the pins give way
    float m_PinRatioPerIntegration = 1.0f;
    std::vector<EdgePtr> m_EarlyMergeRopePins;  // made in this phase; ropes until it ends
    NodeMergeMonitor m_MergeMonitor{*this};
};

}  // namespace Kelo::Physics
