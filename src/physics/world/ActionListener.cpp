/*
 * Puts the component on the world's list of action listeners while it is enabled; without a world,
 * both calls do nothing.
 */
#include "physics/world/ActionListener.h"

#include "engine/content/FieldValues.h"
#include "physics/world/World.h"

namespace KeloPhysics {

FIELDS_OF(ActionListener)

void ActionListener::Enabled() {
    if (World* world = World::instance()) world->actionListeners.push_back(this);
}

void ActionListener::Disabled() {
    if (World* world = World::instance())
        std::erase(world->actionListeners, static_cast<IActionListener*>(this));
}

}  // namespace KeloPhysics
