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
    m_StagesOfContacts.clear();
    m_FreeFrom.assign(numNodes, 0);
    int contactStage = -1;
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
        contactStage++;
        for (int i = 0; i < numNodes; i++)
            if (m_WasShared[i]) contactStage = std::max(contactStage, m_FreeFrom[i] - 1);
        m_StagesOfContacts.push_back(contactStage);
        for (int i = 0; i < numNodes; i++) {
            if (m_WasShared[i]) m_FreeFrom[i] = contactStage + 1;
            m_StagesOfNodes.push_back(m_FreeFrom[i]++);
        }
    }
    FillStages();
}

// Sorts the edges and nodes of all iterations by their stage: counts them first, and then packs them in
// batches of four. An incomplete batch repeats its last member.
void EdgeSchedule::FillStages() {
    int numStages = m_StagesOfContacts.back() + 1;
    for (int stage : m_FreeFrom) numStages = std::max(numStages, stage);
    m_Stages.assign(numStages, {});
    for (int stage : m_StagesOfEdges) m_Stages[stage].numEdges++;
    for (int stage : m_StagesOfNodes) m_Stages[stage].numNodes++;
    for (int stage : m_StagesOfContacts) m_Stages[stage].solvesContacts = true;
    int numEdgeBatches = 0, numNodeBatches = 0;
    for (Stage& stage : m_Stages) {
        stage.firstEdgeBatch = numEdgeBatches;
        stage.firstNodeBatch = numNodeBatches;
        numEdgeBatches += (stage.numEdges + 3) / 4;
        numNodeBatches += (stage.numNodes + 3) / 4;
        stage.numEdges = stage.numNodes = 0;
    }
    m_EdgeBatches.resize(numEdgeBatches);
    m_NodeBatches.resize(numNodeBatches);
    const int* stageOfEdge = m_StagesOfEdges.data();
    const int* stageOfNode = m_StagesOfNodes.data();
    for (int iteration = 0; iteration < m_NumIterations; iteration++) {
        for (size_t i = 0; i < m_Members.size(); i++) {
            Stage& stage = m_Stages[*stageOfEdge++];
            EdgeBatch& batch = m_EdgeBatches[stage.firstEdgeBatch + stage.numEdges / 4];
            for (int lane = stage.numEdges++ % 4; lane < 4; lane++) {
                batch.edges[lane] = static_cast<int16_t>(i);
                batch.nodesA[lane] = m_Members[i].nodeIdxA;
                batch.nodesB[lane] = m_Members[i].nodeIdxB;
            }
            batch.storesImpulses = iteration + 1 == m_NumIterations;
        }
        for (size_t i = 0; i < m_WasShared.size(); i++) {
            Stage& stage = m_Stages[*stageOfNode++];
            NodeBatch& batch = m_NodeBatches[stage.firstNodeBatch + stage.numNodes / 4];
            for (int lane = stage.numNodes++ % 4; lane < 4; lane++)
                batch.nodes[lane] = static_cast<int16_t>(i);
        }
    }
}

}  // namespace Kelo::Physics::Solver
