#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/content/Fields.h"
#include "physics/world/WorldObjectImpl.h"

namespace Kelo::Physics {

class HydraulicController;
struct Hydraulics;

// The settings of NodeMergeMonitor.
struct NodeMergeConfig {
    FIELDS(NodeMergeConfig)
    bool enableJustInTimeMerging = true;
    // Parts aren't joined before the slowest piston has gone this share of its way.
    float progressFractionToStartMerging = 0.9f;
    float maxMergeDistance = 0.25f;                    // metres; parts that are farther apart aren't joined
    bool usePrevClosestDistance_experimental = false;  // put the parts back to where they were nearest
};

// Finds the parts of split joints that meet again while pistons move, and lets the controller join them. Two
// parts are joined when they are nearest, which shows one step later: they begin to move apart again.
class NodeMergeMonitor {
  public:
    enum class State { Inactive, WaitForHydraulicsToNearEndOfMotion, MonitorNodesForJustInTimeMerging };

    using HydraulicsList = std::vector<std::shared_ptr<Hydraulics>>;

    explicit NodeMergeMonitor(HydraulicController& controller) : m_Controller(controller) {}

    void StartMonitoring(const HydraulicsList& pistons, const std::vector<NodePtr>& splitNodes);
    void EndMonitoringAndClear();  // mergedNodes() stays as it is until the next start
    void FixedUpdate_Manual();
    // For the end of a phase: joins all parts that are this near, even if they still approach each other.
    void MergeAllInProximity(float immediateMergeMaxDistance);

    State state() const { return m_State; }
    float CalcProgress() const;  // of the slowest piston; without any it stays 0
    const std::vector<NodePtr>& mergedNodes() const { return m_MergedNodes; }

    static bool IsPairConnected(const NodeHandle& a, const NodeHandle& b);
    static bool IsDoubleAnchor(const NodeHandle& a, const NodeHandle& b);

  private:
    // Where hundreds of parts lie on a heap, there are millions of pairs. So a pair is small, and is looked
    // up in sorted lists.
    struct NodePair {
        uint16_t a;  // indices into m_SplitNodes
        uint16_t b;
        float distSqr;

        uint32_t key() const;  // the same for (a, b) and (b, a)
    };

    void FindNodePairsWithinDistance(float maxDist);
    void KeepSeparatingPairs();
    void MergeClosestPairs();

    HydraulicController& m_Controller;
    State m_State = State::Inactive;
    HydraulicsList m_Pistons;
    std::vector<NodePtr> m_SplitNodes;
    std::vector<uint16_t> m_LeftToRight;  // indices of the nodes that are still in the world
    std::vector<NodePtr> m_MergedNodes;
    // The keys of pairs joined in this phase, sorted; none is joined twice.
    std::vector<uint32_t> m_MergedPairs;
    std::vector<NodePair> m_Pairs;        // the pairs that are near in this step; later, those to be joined
    std::vector<NodePair> m_Approaching;  // the pairs that hadn't parted by the last step, sorted by key
    std::vector<NodePair> m_Separating;   // a buffer for KeepSeparatingPairs
};

}  // namespace Kelo::Physics
