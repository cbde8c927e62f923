#pragma once

#include "engine/scene/Component.h"
#include "physics/world/IActionListener.h"

namespace KeloPhysics {

// Listens while it is enabled.
class ActionListener : public engine::Component, public IActionListener {
    FIELDS(ActionListener)
    void Enabled() override;
    void Disabled() override;
    void OnActionAdded(Action&) override {}
    void OnActionRemoved(Action&) override {}
};

}  // namespace KeloPhysics
