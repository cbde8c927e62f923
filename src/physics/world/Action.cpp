/*
 * Keeps each action in a registry while it is enabled; its place in a world is recorded
 * separately.
 */
#include "physics/world/Action.h"

#include "engine/content/FieldValues.h"
#include "foundation/Registry.h"

namespace KeloPhysics {

FIELDS_OF_DERIVED(Action, LoggingWorldObject)

void Action::Enabled() {
    LoggingWorldObject::Enabled();
    Common::Base2::Registry<Action>::Add(this);
}

void Action::Disabled() {
    LoggingWorldObject::Disabled();
    Common::Base2::Registry<Action>::Remove(this);
}

void Action::SetWorldAndIndex(World* newWorld, int index) {
    world = newWorld;
    // Stored in 16 bits, so the index must not exceed 32767.
    worldIdx = static_cast<int16_t>(index);
}

}  // namespace KeloPhysics
