/*
 * Adds the component to the current world's step listeners when enabled and erases it when
 * disabled, if a world exists.
 */
#include "physics/glue/listeners/StepListener.h"

#include "physics/world/World.h"

namespace KeloPhysics {

void StepListener::Enabled() {
    if (World* world = World::instance()) world->stepListeners.push_back(this);
}

void StepListener::Disabled() {
    if (World* world = World::instance()) std::erase(world->stepListeners, static_cast<IStepListener*>(this));
}

}  // namespace KeloPhysics
