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
    struct FourNodes {
        int16_t nodes[4];
    };
    struct Four {
        int16_t edges[4];
        int16_t nodesA[4];
        int16_t nodesB[4];
        bool hasLast;  // for some of these edges, this is the last solve of the step, whose impulses are kept
    };
    struct Stage {
        int firstFour = 0;
        int numEdges = 0;
        int firstFourNodes = 0;
        int numNodes = 0;
        bool isForOthers = false;  // the stage ends with the contacts, joints and pistons of an iteration
    };

    // Nodes that others than edges act on: contacts, anchors on bodies, and pistons. Their edges have to be
    // done before those others have their turn. Every step begins with BeginSharing and names all such nodes.
    void BeginSharing(size_t numNodes) { m_IsShared.assign(numNodes, false); }
    void ShareNode(int node) {
        ASSERT(node >= 0 && static_cast<size_t>(node) < m_IsShared.size());
        m_IsShared[node] = true;
    }
    void ShareNodesOf(const SolverEdge& edge) {
        ShareNode(edge.nodeIdxA);
        ShareNode(edge.nodeIdxB);
    }

    // Works out the stages, if the bridge or the shared nodes have changed since the last step.
    void Update(std::span<const SolverEdge> edges, int numIterations);

    std::span<const Stage> Stages() const { return m_Stages; }
    std::span<const Four> EdgesOf(const Stage& stage) const {
        return {m_Fours.data() + stage.firstFour, static_cast<size_t>(stage.numEdges + 3) / 4};
    }
    std::span<const FourNodes> NodesOf(const Stage& stage) const {
        return {m_FourNodes.data() + stage.firstFourNodes, static_cast<size_t>(stage.numNodes + 3) / 4};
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
    std::vector<Four> m_Fours;
    std::vector<FourNodes> m_FourNodes;

    // Used while sorting: the stage of each solve and each move, in the plain order.
    std::vector<int> m_StagesOfEdges;
    std::vector<int> m_StagesOfNodes;
    std::vector<int> m_StagesOfOthers;
    std::vector<int> m_FreeFrom;  // by node: the first stage in which nobody works on it yet

    // What the stages were made for, to notice changes.
    std::vector<Member> m_Members;
    std::vector<uint8_t> m_WasShared;
    int m_NumIterations = 0;
};

}  // namespace Kelo::Physics::Solver
