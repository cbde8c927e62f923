#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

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

// Runs the phases of a bridge with hydraulics. In each, some parts of split joints come loose, then the
// pistons travel to their other length, and parts that meet again are joined. While one is enabled, the world
// knows it and drives it.
class HydraulicController : public Scene::ListenerBase, public IEdgeListener {
    FIELDS(HydraulicController)
    enum class Stage { Inactive, DisconnectingNodes, MovingHydraulics };

    // What one phase moves and loosens.
    struct Set {
        FIELDS(Set)
        std::vector<engine::Ref<KeloPhysics::Edge>> hydraulicEdges;
        std::vector<KeloPhysics::NodePart> nodeParts;
    };
    std::vector<Set> sets;  // filled before a run

    float nodeMergeTolerance = 0.1f;             // parts that stop closer than this are joined
    float minDurationHydraulicsMovement = 1.0f;  // seconds
    bool earlyMergePinsAreRopes = true;          // what meets while pistons move may still come closer
    NodeMergeConfig mergeConfig;
    std::shared_ptr<const KeloPhysics::EdgeMaterial> activeHydraulicsMaterialOverride;  // while they move
    bool smoothViaImpulseLimit = true;
    float smoothingTime = 0.5f;  // in which the pins between the parts give way
    bool spacebarActivates = true;

    static HydraulicController* instance();

    void Enabled() override;
    void Disabled() override;
    void Update() override;

    // Starts a phase with the next step, also in the middle of another one; below 0, the one whose turn it
    // is.
    void Activate(int setIndex);
    bool IsMoving() const { return m_Stage != Stage::Inactive; }
    Stage currentStage() const { return m_Stage; }
    int currentSetIndex() const { return m_CurrentSetIndex; }
    void SelectNextSet();

    // For the world: one step, which returns the edges whose length changes, and the world's
    // `hydraulicsInSolver` for the solve that is about to begin.
    const std::vector<EdgePtr>& FixedUpdate_Manual(float frameDeltaTime);
    void PrepForSolving();
    void Clear();

    void RegisterHydro(const EdgePtr& edge, const HydraulicsDefinition& define);
    Hydraulics* GetHydro(const EdgeHandle& e) const;  // none for a plain edge
    // A broken piston moves no more, even where its edge lives on as debris.
    void RemoveFromSets(const Hydraulics& h);

    // The world splits a joint: the sets go on with the new nodes. At the end, what they say of the source is
    // only about the part that stayed there.
    void RegisterNode_Part_Split(KeloPhysics::Node& src, KeloPhysics::Node& duplicate,
                                 KeloPhysics::Part duplicatePart);
    void ExecuteNode_Part_Verify(KeloPhysics::Node& src, KeloPhysics::Part part);

    // Joins two parts, and with them pairwise all that are pinned to either. Below 0, a pin is as long as its
    // nodes are apart.
    void AsyncMergeNodes(const NodePtr& a, const NodePtr& b, float distance,
                         std::vector<NodePtr>& mergedNodes);
    // None when the world is full.
    static EdgePtr AddPinEdge(const NodePtr& a, const NodePtr& b, float distance);

    void OnEdgeAdded(EdgeHandle&) override {}
    void OnEdgeRemoved(EdgeHandle& e) override;
    void OnEdgeDetachedFromNode(EdgeHandle&, NodeHandle&) override {}
    void OnEdgeAttachedToNode(EdgeHandle&, NodeHandle&) override {}

  private:
    Set& currentSet() { return sets[m_CurrentSetIndex]; }

    void StartPhase();
    void ExpandNodePartsInSets();
    std::vector<std::vector<NodePtr>> ClustersToLoosen();
    void LoosenPins();
    void WeakenPins(float ratio);
    void StartMoving();
    void MonitorHydraulics(float frameDeltaTime);
    void EndPhase();

    bool MergeNodesWithSinglePinOnly(const NodePtr& a, const NodePtr& b, float distance);
    static void FinalizeMergeOfBodiesByConnectedPin(const EdgeHandle& pin);
    void ShrinkLengthOfRopePins();
    void FinalizeRopePins();

    using HydraulicsPtr = std::shared_ptr<Hydraulics>;
    std::unordered_map<const EdgeHandle*, HydraulicsPtr> m_EdgeToHydraulics;  // never walked in a run
    std::vector<HydraulicsPtr> m_MovingHydraulics;
    std::vector<EdgePtr> m_DirtyEdges;

    Stage m_Stage = Stage::Inactive;
    int m_CurrentSetIndex = 0;
    bool m_IsActivationRequested = false;
    bool m_DidExpandNodePartsInSets = false;
    float m_TimeInMovement = 0.0f;

    std::vector<EdgePtr> m_PinEdges;  // give way at the moment
    float m_PinStrength = 0.0f;       // 1 to 0
    float m_PinRatioPerIntegration = 1.0f;
    std::vector<EdgePtr> m_EarlyMergeRopePins;
    NodeMergeMonitor m_MergeMonitor{*this};
};

}  // namespace Kelo::Physics
