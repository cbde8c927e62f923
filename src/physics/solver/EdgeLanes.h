#pragma once

#include <cstdint>
#include <span>

#include "physics/math/Lanes.h"
#include "physics/solver/EdgeSchedule.h"
#include "physics/solver/EdgeSolver.h"

namespace Kelo::Physics::Solver {

// Solves edges four at a time. For each edge, this does in one go what EdgeSolver does in two passes (measure
// all edges, then correct each once), and gives the same results to the last bit. Every step makes a new
// EdgeLanes.
class EdgeLanes {
  public:
    // False for settings that need more than those two passes. The game's settings don't.
    static bool CanSolveWith(const SolverSettings& settings);

    explicit EdgeLanes(const EdgeSolverInput& input);

    void SolveEdges(std::span<const EdgeSchedule::Four> fours);
    void MoveNodes(std::span<const EdgeSchedule::FourNodes> fours) const;

  private:
    using Lanes = Kelo::Math::Lanes;

    struct Impulses {
        Lanes full;
        Lanes velocity;  // the part of `full` that corrects a velocity error
    };

    template <bool HasRopes>
    void Solve(std::span<const EdgeSchedule::Four> fours);
    Impulses Clamp(const EdgeSchedule::Four& four, Lanes most, Impulses wanted);

    SolverEdge* const m_Edges;
    SolverNode* const m_Nodes;
    const bool m_IsLimited;  // no impulse exceeds an edge's strength
    const float m_LimitMultiplier;
    bool m_HasRopes = false;
    bool m_HasClampedEdges = false;  // some edges may have isForceClamped set, so each solve updates it

    // Factors and limits for moving the nodes, worked out as in IntegrateNodes.
    float m_KeptSpeed;
    Vec2 m_Gravity;
    float m_MostSpeed;
    float m_MostSpeedSqr;
};

}  // namespace Kelo::Physics::Solver
