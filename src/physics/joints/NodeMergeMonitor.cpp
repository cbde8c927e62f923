/*
 * Waits until the slowest piston is nearly done, then searches the parts of split joints for close
 * pairs in each fixed step. FindNodePairsWithinDistance collects candidates, KeepSeparatingPairs
 * holds back those that still approach, and MergeClosestPairs hands the rest to the controller,
 * nearest first. They pass their work on through m_Pairs, so they have to run in this order. Pairs
 * hold indices into m_SplitNodes, which therefore must not change between StartMonitoring and
 * EndMonitoringAndClear.
 */
#include "physics/joints/NodeMergeMonitor.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <tuple>

#include "engine/content/FieldValues.h"
#include "physics/bodies/EdgeHandle.h"
#include "physics/bodies/NodeHandle.h"
#include "physics/joints/HydraulicController.h"
#include "physics/joints/Hydraulics.h"
#include "physics/world/World.h"

namespace Kelo::Physics {

FIELDS_OF(NodeMergeConfig, enableJustInTimeMerging, progressFractionToStartMerging, maxMergeDistance,
          usePrevClosestDistance_experimental)

static_assert(KeloPhysics::World::MaxMembers <= 1 << 16, "a pair names its nodes in 16 bits");

uint32_t NodeMergeMonitor::NodePair::key() const {
    // The smaller index goes into the upper 16 bits: (3, 1) and (1, 3) both give 65536 + 3 =
    // 65539.
    return uint32_t{std::min(a, b)} << 16 | std::max(a, b);
}

void NodeMergeMonitor::StartMonitoring(const HydraulicsList& pistons,
                                       const std::vector<NodePtr>& splitNodes) {
    EndMonitoringAndClear();
    m_MergedNodes.clear();
    m_Pistons = pistons;
    m_SplitNodes = splitNodes;
    m_LeftToRight.resize(splitNodes.size());
    std::iota(m_LeftToRight.begin(), m_LeftToRight.end(), uint16_t{0});
    m_State = State::WaitForHydraulicsToNearEndOfMotion;
}

void NodeMergeMonitor::EndMonitoringAndClear() {
    m_Pistons.clear();
    m_SplitNodes.clear();
    m_LeftToRight.clear();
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
        // From here on CalcProgress returns 0, as it has no pistons left to ask. The search itself
        // begins with the next call.
        m_Pistons.clear();
        m_State = State::MonitorNodesForJustInTimeMerging;
    }
}

void NodeMergeMonitor::MergeAllInProximity(float immediateMergeMaxDistance) {
    // Works in any state as long as the split nodes are still stored, so it has to run before
    // EndMonitoringAndClear.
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
    // Walking the shorter list is enough, because an edge is listed at both of its ends.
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
    std::erase_if(m_LeftToRight, [this](uint16_t index) { return !m_SplitNodes[index]->isAddedToWorld(); });
    // Sorting by x lets the inner loop stop at the first node that is too far to the right. With
    // maxDist 0.25 and nodes at x = 0, 0.2 and 0.3, the first node is measured against the second
    // and stops at the third. Equal x falls back to worldIdx, so that the order is definite.
    std::sort(m_LeftToRight.begin(), m_LeftToRight.end(), [this](uint16_t left, uint16_t right) {
        const NodeHandle &a = *m_SplitNodes[left], &b = *m_SplitNodes[right];
        return std::tuple(a.pos().x, a.worldIdx) < std::tuple(b.pos().x, b.worldIdx);
    });
    for (auto a = m_LeftToRight.begin(); a != m_LeftToRight.end(); ++a) {
        const Math::Vec2 from = m_SplitNodes[*a]->pos();
        for (auto b = a + 1; b != m_LeftToRight.end(); ++b) {
            const Math::Vec2 offset = m_SplitNodes[*b]->pos() - from;
            if (offset.x > maxDist) break;
            const float distSqr = offset.sqrMagnitude();
            if (distSqr <= maxDist * maxDist) m_Pairs.push_back({*a, *b, distSqr});
        }
    }
}

// Leaves those pairs in m_Pairs that were nearer in the last step, and keeps the others in m_Approaching.
void NodeMergeMonitor::KeepSeparatingPairs() {
    // m_Approaching is in key order too, so a single forward walk finds the earlier distance of
    // each pair.
    std::sort(m_Pairs.begin(), m_Pairs.end(),
              [](const NodePair& a, const NodePair& b) { return a.key() < b.key(); });
    m_Separating.clear();
    size_t numApproaching = 0;
    auto last = m_Approaching.begin();
    for (NodePair pair : m_Pairs) {
        while (last != m_Approaching.end() && last->key() < pair.key()) ++last;
        // A pair that is new, as far apart as before or nearer still counts as approaching. One
        // that was 0.20 apart and is now 0.22 has passed its nearest point.
        if (last == m_Approaching.end() || last->key() != pair.key() || last->distSqr >= pair.distSqr) {
            m_Pairs[numApproaching++] = pair;
            continue;
        }
        if (m_Controller.mergeConfig.usePrevClosestDistance_experimental) {
            pair.distSqr = last->distSqr;
            for (const uint16_t index : {pair.a, pair.b}) {
                Solver::SolverNode& node = m_SplitNodes[index]->solverNode();
                node.pos -= node.vel;
            }
        }
        m_Separating.push_back(pair);
    }
    // After the swaps, m_Approaching holds the approaching pairs in key order for the next step,
    // and m_Pairs holds the separating ones for MergeClosestPairs.
    m_Pairs.resize(numApproaching);
    std::swap(m_Approaching, m_Pairs);
    std::swap(m_Pairs, m_Separating);
}

void NodeMergeMonitor::MergeClosestPairs() {
    // Has to come before the loop below, which appends keys out of order and so breaks the binary
    // search until the end.
    std::erase_if(m_Pairs, [this](const NodePair& pair) {
        return std::binary_search(m_MergedPairs.begin(), m_MergedPairs.end(), pair.key());
    });
    const auto rank = [this](const NodePair& pair) {
        return std::tuple(pair.distSqr, m_SplitNodes[pair.a]->worldIdx, m_SplitNodes[pair.b]->worldIdx);
    };
    std::sort(m_Pairs.begin(), m_Pairs.end(),
              [&rank](const NodePair& a, const NodePair& b) { return rank(a) < rank(b); });
    const size_t numMergedBefore = m_MergedPairs.size();
    for (const NodePair& pair : m_Pairs) {
        const NodePtr &a = m_SplitNodes[pair.a], &b = m_SplitNodes[pair.b];
        // A merge also joins what is pinned to its two parts, so a later pair may be connected by now.
        if (IsPairConnected(*a, *b) || IsDoubleAnchor(*a, *b)) continue;
        // Noted before the controller tries to join the pair, so a pair that it turns down isn't
        // offered again in this phase.
        m_MergedPairs.push_back(pair.key());
        m_Controller.AsyncMergeNodes(a, b, std::sqrt(pair.distSqr), m_MergedNodes);
    }
    const auto added = m_MergedPairs.begin() + static_cast<ptrdiff_t>(numMergedBefore);
    // Just the new keys need sorting: 2, 7 followed by 5, 1 becomes 2, 7, 1, 5 and then 1, 2, 5,
    // 7.
    std::sort(added, m_MergedPairs.end());
    std::inplace_merge(m_MergedPairs.begin(), added, m_MergedPairs.end());
    m_Pairs.clear();
}

}  // namespace Kelo::Physics
