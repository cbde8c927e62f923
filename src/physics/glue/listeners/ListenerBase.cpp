/*
 * Enters a component into the world's list for each listener interface that it implements, and
 * takes it out when it is disabled. Both go through ChangeLists, so they cover the same lists.
 */
#include "physics/glue/listeners/ListenerBase.h"

#include "engine/content/FieldValues.h"
#include "physics/world/IEdgeBreakListener.h"
#include "physics/world/IEdgeListener.h"
#include "physics/world/INodeListener.h"
#include "physics/world/IShapeListener.h"
#include "physics/world/IWorldListener.h"
#include "physics/world/World.h"

namespace Kelo::Physics::Scene {

using KeloPhysics::World;

FIELDS_OF(ListenerBase)

namespace {

template <class Change>
void ChangeLists(ListenerBase& listener, Change change) {
    World* world = World::instance();
    // A listener enabled without a world is entered nowhere, and nothing here makes up for it
    // later, so the world has to exist first.
    if (!world) return;
    const auto changeList = [&]<class Interface>(std::vector<Interface*>& list) {
        // The cast looks at the object's real type and gives null for an interface that it lacks.
        if (Interface* found = dynamic_cast<Interface*>(&listener)) change(list, found);
    };
    changeList(world->worldListeners);
    changeList(world->nodeListeners);
    changeList(world->edgeListeners);
    changeList(world->edgeBreakListeners);
    changeList(world->shapeListeners);
}

}  // namespace

void ListenerBase::Enabled() {
    ChangeLists(*this, [](auto& list, auto* listener) { list.push_back(listener); });
}

void ListenerBase::Disabled() {
    ChangeLists(*this, [](auto& list, auto* listener) { std::erase(list, listener); });
}

}  // namespace Kelo::Physics::Scene
