#pragma once

#include <cstdint>
#include <span>

#include "physics/math/Float4.h"
#include "physics/solver/EdgeSchedule.h"
#include "physics/solver/SolverNode.h"

namespace Kelo::Physics::Solver {

struct SolverInput;

// Keeps beams, ropes and pistons at their length with impulses on their nodes, and moves the nodes. Takes
// four edges at a time, with the same results to the last bit as one after the other. Every step makes a new
// SimdEdgeSolver.
class SimdEdgeSolver {
  public:
    explicit SimdEdgeSolver(const SolverInput& input);

    void SolveEdges(std::span<const EdgeSchedule::EdgeBatch> batches);
    void MoveNodes(std::span<const EdgeSchedule::NodeBatch> batches) const;

  private:
    using Float4 = Kelo::Math::Float4;

    struct Impulses {
        Float4 full;
        Float4 velocity;  // the part of `full` that corrects a velocity error
    };

    template <bool HasRopes>
    void Solve(std::span<const EdgeSchedule::EdgeBatch> batches);
    Impulses Clamp(const EdgeSchedule::EdgeBatch& batch, Float4 max, Impulses wanted);

    SolverEdge* const m_Edges;
    SolverNode* const m_Nodes;
    const bool m_IsLimited;  // no impulse exceeds an edge's strength
    const float m_LimitMultiplier;
    bool m_HasRopes = false;
    bool m_HasClampedEdges = false;  // some edges may have isForceClamped set, so each solve updates it

    // Factors and limits for moving the nodes, see Integration.cpp.
    float m_DragFactor;
    Vec2 m_Gravity;
    float m_MaxSpeed;
    float m_MaxSpeedSqr;
};

}  // namespace Kelo::Physics::Solver
