#include "physics/solver/EdgeSchedule.h"

#include <algorithm>

#include "engine/core/Assert.h"

namespace Kelo::Physics::Solver {

void EdgeSchedule::Update(std::span<const SolverEdge> edges, int numIterations) {
    ASSERT(numIterations > 0);
    if (IsUpToDate(edges, numIterations)) return;
    m_Members.clear();
    for (const SolverEdge& edge : edges) m_Members.push_back({edge.nodeIdxA, edge.nodeIdxB});
    m_WasShared = m_IsShared;
    m_NumIterations = numIterations;
    Sort();
}

bool EdgeSchedule::IsUpToDate(std::span<const SolverEdge> edges, int numIterations) const {
    // A node that contacts no longer act on may stay among the shared ones: its edges only wait longer.
    const auto isCovered = [](uint8_t isShared, uint8_t wasShared) { return isShared <= wasShared; };
    return numIterations == m_NumIterations &&
           std::equal(m_IsShared.begin(), m_IsShared.end(), m_WasShared.begin(), m_WasShared.end(),
                      isCovered) &&
           std::equal(edges.begin(), edges.end(), m_Members.begin(), m_Members.end(),
                      [](const SolverEdge& edge, Member member) {
                          return edge.nodeIdxA == member.nodeIdxA && edge.nodeIdxB == member.nodeIdxB;
                      });
}

// Goes through all solves and moves in the plain order and gives each the first stage in which nothing works
// on its nodes any more.
void EdgeSchedule::Sort() {
    const int numNodes = static_cast<int>(m_WasShared.size());
    m_StagesOfEdges.clear();
    m_StagesOfNodes.clear();
    m_StagesOfOthers.clear();
    m_FreeFrom.assign(numNodes, 0);
    int others = -1;
    for (int iteration = 0; iteration < m_NumIterations; iteration++) {
        for (const Member& member : m_Members) {
            int& a = m_FreeFrom[member.nodeIdxA];
            int& b = m_FreeFrom[member.nodeIdxB];
            const int stage = std::max(a, b);
            a = b = stage + 1;
            m_StagesOfEdges.push_back(stage);
        }
        // Contacts, joints and pistons come last in a stage, so the edges they wait for may be in the same
        // stage.
        others++;
        for (int i = 0; i < numNodes; i++)
            if (m_WasShared[i]) others = std::max(others, m_FreeFrom[i] - 1);
        m_StagesOfOthers.push_back(others);
        for (int i = 0; i < numNodes; i++) {
            if (m_WasShared[i]) m_FreeFrom[i] = others + 1;
            m_StagesOfNodes.push_back(m_FreeFrom[i]++);
        }
    }
    FillStages();
}

// Sorts the edges and nodes of all iterations by their stage: counts them first, and then packs them in
// fours. An incomplete four repeats its last member.
void EdgeSchedule::FillStages() {
    int numStages = m_StagesOfOthers.back() + 1;
    for (int stage : m_FreeFrom) numStages = std::max(numStages, stage);
    m_Stages.assign(numStages, {});
    for (int stage : m_StagesOfEdges) m_Stages[stage].numEdges++;
    for (int stage : m_StagesOfNodes) m_Stages[stage].numNodes++;
    for (int stage : m_StagesOfOthers) m_Stages[stage].isForOthers = true;
    int numFours = 0, numFourNodes = 0;
    for (Stage& stage : m_Stages) {
        stage.firstFour = numFours;
        stage.firstFourNodes = numFourNodes;
        numFours += (stage.numEdges + 3) / 4;
        numFourNodes += (stage.numNodes + 3) / 4;
        stage.numEdges = stage.numNodes = 0;
    }
    m_Fours.resize(numFours);
    m_FourNodes.resize(numFourNodes);
    const int* stageOfEdge = m_StagesOfEdges.data();
    const int* stageOfNode = m_StagesOfNodes.data();
    for (int iteration = 0; iteration < m_NumIterations; iteration++) {
        for (size_t i = 0; i < m_Members.size(); i++) {
            Stage& stage = m_Stages[*stageOfEdge++];
            Four& four = m_Fours[stage.firstFour + stage.numEdges / 4];
            for (int lane = stage.numEdges++ % 4; lane < 4; lane++) {
                four.edges[lane] = static_cast<int16_t>(i);
                four.nodesA[lane] = m_Members[i].nodeIdxA;
                four.nodesB[lane] = m_Members[i].nodeIdxB;
            }
            four.hasLast = iteration + 1 == m_NumIterations;
        }
        for (size_t i = 0; i < m_WasShared.size(); i++) {
            Stage& stage = m_Stages[*stageOfNode++];
            FourNodes& four = m_FourNodes[stage.firstFourNodes + stage.numNodes / 4];
            for (int lane = stage.numNodes++ % 4; lane < 4; lane++)
                four.nodes[lane] = static_cast<int16_t>(i);
        }
    }
}

}  // namespace Kelo::Physics::Solver
