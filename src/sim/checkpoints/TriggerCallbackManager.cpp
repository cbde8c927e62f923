/*
 * Brings the contacts of vehicles into an order that depends on their type, positions and scene
 * index instead of their arrival. Report fills the queue, or calls the handler directly if sorting
 * is off. SortAndProcessTriggerEvents then sorts the queue, runs the handlers and empties it.
 */
#include "sim/checkpoints/TriggerCallbackManager.h"

#include <algorithm>

#include "engine/picking/Collider.h"
#include "engine/scene/SceneObject.h"
#include "foundation/utils/UtilsLayers.h"
#include "physics/math/Vec3.h"

namespace {

int ComparePositions(const engine::Transform& a, const engine::Transform& b) {
    using Kelo::Math::Vec3;
    return Vec3(a.Position()).CompareTo(Vec3(b.Position()));
}

}  // namespace

TriggerEventInfo::TriggerEventInfo(TriggerType type, bool isEnter, ITriggerHandler& handler,
                                   engine::Collider& other)
    : type(type),
      isOnEnter(isEnter),
      triggerHandler(&handler),
      handlerObject(&handler.asObject()),
      other(&other) {}

// A negative result puts this contact first. Each criterion counts only if the ones before it are
// equal, so a checkpoint contact that has lasted for some steps still goes before a new
// VehicleStop contact.
int TriggerEventInfo::CompareTo(const TriggerEventInfo& event) const {
    if (type != event.type) return type < event.type ? -1 : 1;
    if (isOnEnter != event.isOnEnter) return isOnEnter ? -1 : 1;
    if (const int order = ComparePositions(triggerHandler->transform(), event.triggerHandler->transform()))
        return order;
    if (const int order = ComparePositions(other->GetTransform(), event.other->GetTransform())) return order;
    return triggerHandler->indexInScene() - event.triggerHandler->indexInScene();
}

void TriggerCallbackManager::Report(TriggerType type, bool isOnEnter, ITriggerHandler* handler,
                                    engine::Collider& other) {
    if (!handler || other.Object().layer != Utils::VEHICLE_LAYER) return;
    if (doDelayAndSortTriggerEvents)
        eventsFromLastFrame.emplace_back(type, isOnEnter, *handler, other);
    else
        handler->DoOnTriggerStay(&other, isOnEnter);
}

void TriggerCallbackManager::SortAndProcessTriggerEvents() {
    if (!doDelayAndSortTriggerEvents) return;
    // Must happen before the sort, because CompareTo follows both pointers. triggerHandler is a
    // plain pointer and can't show that its object is gone, so handlerObject is tested in its
    // place.
    std::erase_if(eventsFromLastFrame,
                  [](const TriggerEventInfo& event) { return !event.handlerObject || !event.other; });
    // Contacts tie if two colliders of a vehicle are in the same place. Their order doesn't matter, because
    // the trigger reacts to the vehicle.
    std::ranges::stable_sort(eventsFromLastFrame, [](const TriggerEventInfo& a, const TriggerEventInfo& b) {
        return a.CompareTo(b) < 0;
    });
    // A handler must not queue new contacts from here, since a growing vector would invalidate
    // this loop.
    for (const TriggerEventInfo& event : eventsFromLastFrame)
        event.triggerHandler->DoOnTriggerStay(event.other, event.isOnEnter);
    eventsFromLastFrame.clear();
}
