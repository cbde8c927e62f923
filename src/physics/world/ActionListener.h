#pragma once

#include "engine/scene/Component.h"
#include "physics/world/IActionListener.h"

namespace KeloPhysics {

// A component that is told of actions while it is enabled. Derived classes override what they want to hear.
class ActionListener : public engine::Component, public IActionListener {
    FIELDS(ActionListener)
    void Enabled() override;
    void Disabled() override;
    void OnActionAdded(Action&) override {}
    void OnActionRemoved(Action&) override {}
};

}  // namespace KeloPhysics
