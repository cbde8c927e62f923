#pragma once

#include "foundation/scene/OrderedBehaviour.h"

namespace KeloPhysics {

// A component that the world simulates. It asks to join when it is enabled and to leave when it is disabled;
// the world does both at the start of its next step.
class WorldObject : public Common::Determinism::OrderedBehaviour {
    FIELDS(WorldObject)
    engine::Ref<engine::Entity> userData;  // what it stands for in the game; the engine only copies it
    bool isRegistered = false;             // set by the world: it last asked to join, not to leave
};

}  // namespace KeloPhysics
