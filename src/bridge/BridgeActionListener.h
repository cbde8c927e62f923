#pragma once

#include "physics/world/ActionListener.h"

// Called by the physics world when an action joins or leaves it. Ropes among them get their visible links
// (BridgeRopes).
class BridgeActionListener : public KeloPhysics::ActionListener {
    FIELDS(BridgeActionListener)
    bool enableLogging = false;

    void OnActionAdded(KeloPhysics::Action& action) override;
    void OnActionRemoved(KeloPhysics::Action& action) override;
};
