/*
 * While enabled, a listener stands in the world's list of listeners, which it joins and leaves by
 * itself; without a world nothing happens.
 */
#include "physics/world/WorldListener.h"

#include "engine/content/FieldValues.h"
#include "physics/world/World.h"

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
