#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/core/Assert.h"
#include "physics/solver/SolverEdge.h"

namespace Kelo::Physics::Solver {

// The order in which a step solves several edges at once. The results are those of the plain order: edge
// after edge, then all nodes move, and so on for each iteration.
//
// An edge only has to wait for those before it that share a node with it. So all solves and moves of a step
// are sorted into stages by what they wait for, and nothing in a stage depends on anything else there. The
// next iteration begins at one end of the bridge while the last one is still on its way to the other.
class EdgeSchedule {
  public:
    // Four nodes that are moved at once, and four edges that are solved at once. If a stage has fewer left,
    // the last one is repeated, and its result is written several times.
    struct NodeBatch {
        int16_t nodes[4];
    };
    struct EdgeBatch {
        int16_t edges[4];
        int16_t nodesA[4];
        int16_t nodesB[4];
        bool storesImpulses;  // for some of these edges, this is the last solve of the step
    };
    struct Stage {
        int firstEdgeBatch = 0;
        int numEdges = 0;
        int firstNodeBatch = 0;
        int numNodes = 0;
        bool solvesContacts = false;  // the stage ends with the contacts, joints and pistons of an iteration
    };

    // Nodes that others than edges act on: contacts, anchors on bodies, and pistons. Their edges have to be
    // done before those others have their turn. Every step begins with ResetSharedNodes and names all such
    // nodes.
    void ResetSharedNodes(size_t numNodes) { m_IsShared.assign(numNodes, false); }
    void MarkSharedNode(int node) {
        ASSERT(node >= 0 && static_cast<size_t>(node) < m_IsShared.size());
        m_IsShared[node] = true;
    }
    void MarkSharedNodesOf(const SolverEdge& edge) {
        MarkSharedNode(edge.nodeIdxA);
        MarkSharedNode(edge.nodeIdxB);
    }

    // Works out the stages, if the bridge or the shared nodes have changed since the last step.
    void Update(std::span<const SolverEdge> edges, int numIterations);

    std::span<const Stage> Stages() const { return m_Stages; }
    std::span<const EdgeBatch> EdgesOf(const Stage& stage) const {
        return {m_EdgeBatches.data() + stage.firstEdgeBatch, static_cast<size_t>(stage.numEdges + 3) / 4};
    }
    std::span<const NodeBatch> NodesOf(const Stage& stage) const {
        return {m_NodeBatches.data() + stage.firstNodeBatch, static_cast<size_t>(stage.numNodes + 3) / 4};
    }

  private:
    struct Member {
        int16_t nodeIdxA;
        int16_t nodeIdxB;
    };

    bool IsUpToDate(std::span<const SolverEdge> edges, int numIterations) const;
    void Sort();
    void FillStages();

    std::vector<uint8_t> m_IsShared;  // by node

    std::vector<Stage> m_Stages;
    std::vector<EdgeBatch> m_EdgeBatches;
    std::vector<NodeBatch> m_NodeBatches;

    // Used while sorting: the stage of each solve and each move, in the plain order.
    std::vector<int> m_StagesOfEdges;
    std::vector<int> m_StagesOfNodes;
    std::vector<int> m_StagesOfContacts;
    std::vector<int> m_FreeFrom;  // by node: the first stage in which nobody works on it yet

    // What the stages were made for, to notice changes.
    std::vector<Member> m_Members;
    std::vector<uint8_t> m_WasShared;
    int m_NumIterations = 0;
};

}  // namespace Kelo::Physics::Solver
