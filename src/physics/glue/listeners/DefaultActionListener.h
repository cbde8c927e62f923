#pragma once

#include "physics/world/ActionListener.h"

namespace Kelo::Physics::Scene {

// Writes into the log which actions join and leave the world, if it is switched on.
class DefaultActionListener : public KeloPhysics::ActionListener {
    FIELDS(DefaultActionListener)
    bool logBrekage = false;

    void OnActionAdded(KeloPhysics::Action& a) override;
    void OnActionRemoved(KeloPhysics::Action& a) override;

    static void LogAdded(KeloPhysics::Action& a);
    static void LogRemoved(KeloPhysics::Action& a);
};

}  // namespace Kelo::Physics::Scene
