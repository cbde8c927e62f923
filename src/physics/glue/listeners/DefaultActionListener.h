#pragma once

#include "physics/world/ActionListener.h"

namespace Kelo::Physics::Scene {

// Writes to the log which actions come and go.
class DefaultActionListener : public KeloPhysics::ActionListener {
    FIELDS(DefaultActionListener)
    bool logBrekage = false;

    void OnActionAdded(KeloPhysics::Action& a) override;
    void OnActionRemoved(KeloPhysics::Action& a) override;

    static void LogAdded(KeloPhysics::Action& a);
    static void LogRemoved(KeloPhysics::Action& a);
};

}  // namespace Kelo::Physics::Scene
