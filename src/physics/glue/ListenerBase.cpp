/*
 * Enters a listener in the world's lists when it is enabled and takes it out again when it is
 * disabled. Both go through one helper, which finds by dynamic_cast which of the five interfaces
 * the object implements, so a derived class only has to inherit an interface to be listed under
 * it.
 */
#include "physics/glue/ListenerBase.h"

#include "engine/FieldValues.h"
#include "physics/IEdgeBreakListener.h"
#include "physics/IEdgeListener.h"
#include "physics/INodeListener.h"
#include "physics/IShapeListener.h"
#include "physics/IWorldListener.h"
#include "physics/World.h"

namespace Kelo::Physics::Scene {

using KeloPhysics::World;

FIELDS_OF(ListenerBase)

namespace {

template <class Change>
void ChangeLists(ListenerBase& listener, Change change) {
    World* world = World::instance();
    // Without a world there are no lists to change, so the call does nothing.
    if (!world) return;
    const auto changeList = [&]<class Interface>(std::vector<Interface*>& list) {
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
