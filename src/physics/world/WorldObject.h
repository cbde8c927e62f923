#pragma once

#include "foundation/scene/OrderedBehaviour.h"

namespace KeloPhysics {

// A component that the world simulates. It asks to join when it is enabled and to leave when it is disabled;
// the world does both at the start of its next step.
class WorldObject : public Common::Determinism::OrderedBehaviour {
    FIELDS(WorldObject)
    engine::Ref<engine::Entity> userData;  // what the component stands for in the game; only copied here
    bool isRegistered = false;             // set by the world: the last request was to join, not to leave
};

}  // namespace KeloPhysics
