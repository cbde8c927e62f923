#pragma once

#include <vector>

#include "physics/world/WorldListener.h"

namespace Kelo::Utils {

// Plots the energy of all rigid bodies over the last steps. The curve begins at the position of this object
// and has its scale. It shows almost only the height of the bodies, because the solver stores velocities as
// the change in one integration, not per second.
class SystemEnergyGraph : public KeloPhysics::WorldListener {
    FIELDS(SystemEnergyGraph)
    int historySize = 1000;
    std::vector<float> energyHistory;  // oldest first

    void BeforeStep() override;
    static float CalcSystemEnergy();
    void Draw() const;
};

}  // namespace Kelo::Utils
