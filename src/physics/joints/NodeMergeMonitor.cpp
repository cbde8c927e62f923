#include "physics/joints/NodeMergeMonitor.h"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "engine/content/FieldValues.h"
#include "physics/bodies/EdgeHandle.h"
#include "physics/bodies/NodeHandle.h"
#include "physics/joints/HydraulicController.h"
#include "physics/joints/Hydraulics.h"

namespace Kelo::Physics {

FIELDS_OF(NodeMergeConfig, enableJustInTimeMerging, progressFractionToStartMerging, maxMergeDistance,
          usePrevClosestDistance_experimental)

namespace {

using NodePair = NodeMergeMonitor::NodePair;

// In either order.
const NodePair* Find(const std::vector<NodePair>& pairs, const NodePair& wanted) {
    const auto found = std::find_if(pairs.begin(), pairs.end(), [&wanted](const NodePair& pair) {
        return (pair.a == wanted.a && pair.b == wanted.b) || (pair.a == wanted.b && pair.b == wanted.a);
    });
    return found == pairs.end() ? nullptr : &*found;
}

}  // namespace

void NodeMergeMonitor::StartMonitoring(const HydraulicsList& pistons,
                                       const std::vector<NodePtr>& splitNodes) {
    EndMonitoringAndClear();
    m_MergedNodes.clear();
    m_Pistons = pistons;
    m_SplitNodes = splitNodes;
    m_State = State::WaitForHydraulicsToNearEndOfMotion;
}

void NodeMergeMonitor::EndMonitoringAndClear() {
    m_Pistons.clear();
    m_SplitNodes.clear();
    m_MergedPairs.clear();
    m_Approaching.clear();
    m_State = State::Inactive;
}

void NodeMergeMonitor::FixedUpdate_Manual() {
    const NodeMergeConfig& config = m_Controller.mergeConfig;
    if (!config.enableJustInTimeMerging) return;
    if (m_State == State::MonitorNodesForJustInTimeMerging) {
        FindNodePairsWithinDistance(config.maxMergeDistance);
        KeepSeparatingPairs();
        MergeClosestPairs();
    } else if (m_State == State::WaitForHydraulicsToNearEndOfMotion &&
               config.progressFractionToStartMerging <= CalcProgress()) {
        m_Pistons.clear();
        m_State = State::MonitorNodesForJustInTimeMerging;
    }
}

void NodeMergeMonitor::MergeAllInProximity(float immediateMergeMaxDistance) {
    FindNodePairsWithinDistance(immediateMergeMaxDistance);
    MergeClosestPairs();
}

float NodeMergeMonitor::CalcProgress() const {
    if (m_Pistons.empty()) return 0.0f;
    float slowest = m_Pistons[0]->CalcProgress();
    for (const auto& piston : m_Pistons) slowest = std::min(slowest, piston->CalcProgress());
    return slowest;
}

bool NodeMergeMonitor::IsPairConnected(const NodeHandle& a, const NodeHandle& b) {
    const bool isFewerOnA = a.edges.size() <= b.edges.size();
    const NodeHandle& node = isFewerOnA ? a : b;
    const NodeHandle& other = isFewerOnA ? b : a;
    return std::any_of(node.edges.begin(), node.edges.end(),
                       [&](const EdgePtr& edge) { return edge->GetOther(&node).get() == &other; });
}

bool NodeMergeMonitor::IsDoubleAnchor(const NodeHandle& a, const NodeHandle& b) {
    return a.isSplittableAnchor && b.isSplittableAnchor;
}

void NodeMergeMonitor::FindNodePairsWithinDistance(float maxDist) {
    m_Pairs.clear();
    // Some may have left the world since the phase began.
    std::erase_if(m_SplitNodes, [](const NodePtr& node) { return !node->isAddedToWorld(); });
    std::sort(m_SplitNodes.begin(), m_SplitNodes.end(), [](const NodePtr& a, const NodePtr& b) {
        return std::tuple(a->pos().x, a->worldIdx) < std::tuple(b->pos().x, b->worldIdx);
    });
    for (size_t i = 0; i < m_SplitNodes.size(); i++) {
        const NodePtr& a = m_SplitNodes[i];
        for (size_t j = i + 1; j < m_SplitNodes.size(); j++) {
            const NodePtr& b = m_SplitNodes[j];
            if (b->pos().x - a->pos().x > maxDist) break;
            const float distSqr = (b->pos() - a->pos()).sqrMagnitude();
            if (distSqr <= maxDist * maxDist) m_Pairs.push_back({a, b, distSqr});
        }
    }
}

void NodeMergeMonitor::KeepSeparatingPairs() {
    const auto separating = std::partition(m_Pairs.begin(), m_Pairs.end(), [this](const NodePair& pair) {
        const NodePair* last = Find(m_Approaching, pair);
        return !last || last->distSqr >= pair.distSqr;
    });
    m_Separating.assign(separating, m_Pairs.end());
    m_Pairs.erase(separating, m_Pairs.end());
    if (m_Controller.mergeConfig.usePrevClosestDistance_experimental) {
        for (NodePair& pair : m_Separating) {
            pair.distSqr = Find(m_Approaching, pair)->distSqr;
            for (const NodePtr& node : {pair.a, pair.b}) node->solverNode().pos -= node->solverNode().vel;
        }
    }
    std::swap(m_Approaching, m_Pairs);
    std::swap(m_Pairs, m_Separating);
}

void NodeMergeMonitor::MergeClosestPairs() {
    std::sort(m_Pairs.begin(), m_Pairs.end(), [](const NodePair& a, const NodePair& b) {
        return std::tuple(a.distSqr, a.a->worldIdx, a.b->worldIdx) <
               std::tuple(b.distSqr, b.a->worldIdx, b.b->worldIdx);
    });
    for (const NodePair& pair : m_Pairs) {
        // Each merge connects more than its own pair.
        if (IsPairConnected(*pair.a, *pair.b) || IsDoubleAnchor(*pair.a, *pair.b)) continue;
        if (Find(m_MergedPairs, pair)) continue;
        m_MergedPairs.push_back(pair);
        m_Controller.AsyncMergeNodes(pair.a, pair.b, std::sqrt(pair.distSqr), m_MergedNodes);
    }
    m_Pairs.clear();
}

}  // namespace Kelo::Physics
