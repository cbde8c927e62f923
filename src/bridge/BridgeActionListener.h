#pragma once

#include "physics/world/ActionListener.h"

// Hears of ropes that join and leave the simulation, and has them drawn.
class BridgeActionListener : public KeloPhysics::ActionListener {
    FIELDS(BridgeActionListener)
    bool enableLogging = false;

    void OnActionAdded(KeloPhysics::Action& action) override;
    void OnActionRemoved(KeloPhysics::Action& action) override;
};
