#pragma once

#include <cstdint>
#include <span>

#include "physics/EdgeSolver.h"
#include "physics/math/Lanes.h"

namespace Kelo::Physics::Solver {

// Solves edges four at a time, with the same arithmetic as the EdgeSolver's passes of an iteration: caching
// the normal, then solving once. Works for one step.
class EdgeLanes {
  public:
    // Some settings ask for passes that are not done here.
    static bool CanSolveWith(const SolverSettings& settings);

    explicit EdgeLanes(const EdgeSolverInput& input);

    // No two edges that share a node; the same edge may stand there more than once. A multiple of 4.
    void SolveEdges(std::span<const int16_t> edges);
    void MoveNodes(std::span<const int16_t> nodes) const;

  private:
    using Lanes = Kelo::Math::Lanes;
    using LaneMask = Kelo::Math::LaneMask;

    template <bool HasRopes>
    void SolveFour(const int16_t* edges);
    void MarkClampedEdges(const int16_t* edges, LaneMask areClamped, LaneMask areLoaded);

    SolverEdge* const m_Edges;
    SolverNode* const m_Nodes;
    const bool m_IsLimited;
    const float m_LimitMultiplier;
    bool m_HasRopes = false;
    bool m_HasClampedEdges = false;

    Lanes m_KeptSpeed;  // factors of a node's position and velocity
    Lanes m_Gravity;
    float m_MostSpeed;
    float m_MostSpeedSqr;
};

}  // namespace Kelo::Physics::Solver
