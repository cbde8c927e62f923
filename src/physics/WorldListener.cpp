/*
 * Keeps a listener in the current world's list from Enabled to Disabled; when there is no world,
 * either call does nothing.
 */
#include "physics/WorldListener.h"

#include "engine/FieldValues.h"
#include "physics/World.h"

namespace KeloPhysics {

FIELDS_OF(WorldListener)

void WorldListener::Enabled() {
    if (World* world = World::instance()) world->worldListeners.push_back(this);
}

void WorldListener::Disabled() {
    if (World* world = World::instance())
        std::erase(world->worldListeners, static_cast<IWorldListener*>(this));
}

}  // namespace KeloPhysics
