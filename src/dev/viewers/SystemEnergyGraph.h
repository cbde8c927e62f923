#pragma once

#include <vector>

#include "physics/world/WorldListener.h"

namespace Kelo::Utils {

// Plots the energy of all rigid bodies over the last steps, from where its object stands and in its scale.
// Velocities count as the solver keeps them, for one integration, so the curve is nearly all height.
class SystemEnergyGraph : public KeloPhysics::WorldListener {
    FIELDS(SystemEnergyGraph)
    int historySize = 1000;
    std::vector<float> energyHistory;  // oldest first

    void BeforeStep() override;
    static float CalcSystemEnergy();
    void Draw() const;
};

}  // namespace Kelo::Utils
