#pragma once

#include <memory>
#include <vector>

#include "physics/WorldObjectImpl.h"

namespace Kelo::Physics {

struct Hydraulics;

// What the world asks of the pistons' controller. While one is enabled, the world knows it.
class HydraulicController {
  public:
    // One step. Returns the edges whose length changed.
    virtual const std::vector<EdgePtr>& FixedUpdate_Manual(float frameDeltaTime) = 0;
    // Fills the world's `hydraulicsInSolver` for the solve that is about to begin.
    virtual void PrepForSolving() = 0;
    virtual void RegisterHydro(std::unique_ptr<Hydraulics> piston, const EdgePtr& edge) = 0;
    virtual void Clear() = 0;

  protected:
    ~HydraulicController() = default;
};

}  // namespace Kelo::Physics
