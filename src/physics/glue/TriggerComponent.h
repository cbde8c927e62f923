#pragma once

#include <memory>

#include "engine/scene/Component.h"
#include "physics/glue/Trigger.h"

namespace Kelo::Physics::Gameplay {

// Breaks whatever part of a bridge comes into the polygon colliders below its object, which it uses up. The
// area moves with the object.
class TriggerComponent : public engine::Component {
    FIELDS(TriggerComponent)
    std::unique_ptr<Trigger> trigger;  // while it is enabled

    void Enabled() override;
    void FixedUpdate() override;
    void Disabled() override;

    std::unique_ptr<Trigger> ConstructTrigger();
};

}  // namespace Kelo::Physics::Gameplay
