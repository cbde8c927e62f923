/*
 * Sorts the work of an iterative solver into stages, so that no two edge or node tasks of one
 * stage touch the same node. Update rebuilds the schedule only when IsUpToDate finds that it no
 * longer fits. Sort then runs ForEachTask twice, first to count the tasks of each stage and then
 * to put them in their places. m_IsShared is only read here, so it has to be filled before Update
 * is called.
 */
#include "physics/EdgeSchedule.h"

#include <algorithm>

namespace Kelo::Physics::Solver {

void EdgeSchedule::Update(std::span<const SolverEdge> edges, int numIterations) {
    if (IsUpToDate(edges, numIterations)) return;
    m_Members.clear();
    for (const SolverEdge& edge : edges) m_Members.push_back({edge.nodeIdxA, edge.nodeIdxB});
    m_WasShared = m_IsShared;
    m_NumIterations = numIterations;
    Sort();
}

// The order of the edges matters too, because the stages follow from it. A node that was shared
// and no longer is (0 <= 1) keeps the schedule valid, but a newly shared one (1 <= 0 fails) forces
// a rebuild. Differing sizes also count as a change.
bool EdgeSchedule::IsUpToDate(std::span<const SolverEdge> edges, int numIterations) const {
    // It does no harm to wait for others at a node that nobody shares any more.
    const auto isCovered = [](uint8_t isShared, uint8_t wasShared) { return isShared <= wasShared; };
    return numIterations == m_NumIterations &&
           std::equal(m_IsShared.begin(), m_IsShared.end(), m_WasShared.begin(), m_WasShared.end(),
                      isCovered) &&
           std::equal(edges.begin(), edges.end(), m_Members.begin(), m_Members.end(),
                      [](const SolverEdge& edge, Member member) {
                          return edge.nodeIdxA == member.nodeIdxA && edge.nodeIdxB == member.nodeIdxB;
                      });
}

EdgeSchedule::Stage& EdgeSchedule::StageAt(int index) {
    if (index >= static_cast<int>(m_Stages.size())) m_Stages.resize(index + 1);
    return m_Stages[index];
}

// In the plain order, with the first stage in which each can be done.
template <class OnEdge, class OnNode, class OnOthers>
void EdgeSchedule::ForEachTask(OnEdge onEdge, OnNode onNode, OnOthers onOthers) {
    const int numNodes = static_cast<int>(m_WasShared.size());
    m_FreeFrom.assign(numNodes, 0);
    // Starts at -1 so that the increment below makes stage 0 the earliest one possible.
    int others = -1;
    for (int iteration = 0; iteration < m_NumIterations; iteration++) {
        for (size_t i = 0; i < m_Members.size(); i++) {
            int& a = m_FreeFrom[m_Members[i].nodeIdxA];
            int& b = m_FreeFrom[m_Members[i].nodeIdxB];
            // An edge waits for the later of its two nodes and then blocks both. Edges 0-1, 1-2,
            // 2-3 get stages 0, 1, 2, while the order 0-1, 2-3, 1-2 gives 0, 0, 1.
            const int stage = std::max(a, b);
            a = b = stage + 1;
            onEdge(static_cast<int16_t>(i), stage);
        }
        // The others come last in their stage, so they may have it in common with the edges they wait for.
        others++;
        // If the last edge at a shared node is in stage 2, the node is free from 3, so the others
        // come in stage 2 at the earliest and the node's own task in stage 3.
        for (int i = 0; i < numNodes; i++)
            if (m_WasShared[i]) others = std::max(others, m_FreeFrom[i] - 1);
        onOthers(others);
        for (int i = 0; i < numNodes; i++) {
            if (m_WasShared[i]) m_FreeFrom[i] = others + 1;
            onNode(static_cast<int16_t>(i), m_FreeFrom[i]++);
        }
    }
}

void EdgeSchedule::Sort() {
    m_Stages.clear();
    ForEachTask([this](int16_t, int stage) { StageAt(stage).numEdges++; },
                [this](int16_t, int stage) { StageAt(stage).numNodes++; },
                [this](int stage) { StageAt(stage).isForOthers = true; });

    int numFours = 0, numNodes = 0;
    for (Stage& stage : m_Stages) {
        stage.firstFour = numFours;
        stage.firstNode = numNodes;
        // Rounded up: five edges need two fours.
        numFours += (stage.numEdges + 3) / 4;
        numNodes += stage.numNodes;
        // From here on the counts serve as write positions, and the second pass brings them back
        // to the same totals.
        stage.numEdges = stage.numNodes = 0;
    }
    m_Fours.resize(numFours);
    m_Nodes.resize(numNodes);
    ForEachTask(
        [this](int16_t edge, int index) {
            Stage& stage = m_Stages[index];
            Four& four = m_Fours[stage.firstFour + stage.numEdges / 4];
            // Each edge fills its own lane and all lanes after it, and the next edge overwrites
            // those. A four that isn't full thus repeats its last edge: the fifth edge of a stage
            // takes all four lanes of the second four.
            for (int lane = stage.numEdges++ % 4; lane < 4; lane++) {
                four.edges[lane] = edge;
                four.nodesA[lane] = m_Members[edge].nodeIdxA;
                four.nodesB[lane] = m_Members[edge].nodeIdxB;
            }
        },
        [this](int16_t node, int index) {
            Stage& stage = m_Stages[index];
            m_Nodes[stage.firstNode + stage.numNodes++] = node;
        },
        [](int) {});
}

}  // namespace Kelo::Physics::Solver
