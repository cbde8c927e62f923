#pragma once

#include <memory>

#include "engine/scene/Component.h"
#include "physics/glue/Trigger.h"

namespace Kelo::Physics::Gameplay {

// Breaks every piece of the bridge that reaches into an area. The polygon colliders on and below this
// component's object define the area, and are then destroyed. The area moves with the object.
class TriggerComponent : public engine::Component {
    FIELDS(TriggerComponent)
    std::unique_ptr<Trigger> trigger;  // null while the component is disabled

    void Enabled() override;
    void FixedUpdate() override;
    void Disabled() override;

    std::unique_ptr<Trigger> ConstructTrigger();
};

}  // namespace Kelo::Physics::Gameplay
