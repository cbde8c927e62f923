#pragma once

#include <vector>

#include "physics/WorldObjectImpl.h"

namespace Kelo::Physics {

struct HydraulicsDefinition;

// What the world asks of the pistons' controller. While one is enabled, the world knows it.
class HydraulicController {
  public:
    // One step. Returns the edges whose length changed.
    virtual const std::vector<EdgePtr>& FixedUpdate_Manual(float frameDeltaTime) = 0;
    // Fills the world's `hydraulicsInSolver` for the solve that is about to begin.
    virtual void PrepForSolving() = 0;
    virtual void RegisterHydro(const EdgePtr& edge, const HydraulicsDefinition& define) = 0;
    virtual void Clear() = 0;

  protected:
    ~HydraulicController() = default;
};

}  // namespace Kelo::Physics
