#pragma once

#include <cstdint>
#include <span>

#include "physics/math/Lanes.h"
#include "physics/solver/EdgeSchedule.h"
#include "physics/solver/EdgeSolver.h"

namespace Kelo::Physics::Solver {

// Solves edges four at a time, with the same arithmetic as the EdgeSolver's passes of an iteration: caching
// the normal, then solving once. Works for one step.
class EdgeLanes {
  public:
    // Some settings ask for passes that are not done here.
    static bool CanSolveWith(const SolverSettings& settings);

    explicit EdgeLanes(const EdgeSolverInput& input);

    void SolveEdges(std::span<const EdgeSchedule::Four> fours);
    void MoveNodes(std::span<const EdgeSchedule::FourNodes> fours) const;

  private:
    using Lanes = Kelo::Math::Lanes;

    struct Impulses {
        Lanes full;
        Lanes velocity;  // the part that damps
    };

    template <bool HasRopes>
    void Solve(std::span<const EdgeSchedule::Four> fours);
    Impulses Clamp(const EdgeSchedule::Four& four, Lanes most, Impulses wanted);

    SolverEdge* const m_Edges;
    SolverNode* const m_Nodes;
    const bool m_IsLimited;
    const float m_LimitMultiplier;
    bool m_HasRopes = false;
    bool m_HasClampedEdges = false;

    float m_KeptSpeed;
    Vec2 m_Gravity;
    float m_MostSpeed;
    float m_MostSpeedSqr;
};

}  // namespace Kelo::Physics::Solver
