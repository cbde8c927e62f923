#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/Component.h"
#include "foundation/ScopedState.h"

namespace engine {
class Collider;
}

// Contacts are handled in this order. So a vehicle that touches its last checkpoint and its flag in the same
// step gets both.
enum class TriggerType : uint8_t { Checkpoint = 0, VehicleStop = 1 };

// A checkpoint or a flag: something that reacts when a vehicle touches its trigger volume.
class ITriggerHandler {
  public:
    virtual int indexInScene() const = 0;
    virtual engine::Transform& transform() const = 0;
    virtual engine::Component& asObject() = 0;
    // Called in each step of the contact; `enter` is true in the first one.
    virtual void DoOnTriggerStay(engine::Collider* other, bool enter) = 0;

  protected:
    ~ITriggerHandler() = default;
};

// A contact between a vehicle and a trigger volume.
struct TriggerEventInfo {
    TriggerType type;
    bool isOnEnter;
    ITriggerHandler* triggerHandler;  // only valid while handlerObject is
    engine::Ref<engine::Component> handlerObject;
    engine::Ref<engine::Collider> other;

    TriggerEventInfo(TriggerType type, bool isEnter, ITriggerHandler& handler, engine::Collider& other);
    int CompareTo(const TriggerEventInfo& event) const;
};

// Queues the contacts of vehicles with checkpoints and flags, and handles them, sorted, in the next fixed
// step. The scene reports contacts in an order that depends on when the volumes were enabled, and that must
// not influence the result of a run.
class TriggerCallbackManager {
  public:
    // If false, contacts are handled at once, in the scene's order.
    static inline bool doDelayAndSortTriggerEvents = true;
    static inline RunScoped<std::vector<TriggerEventInfo>> eventsFromLastFrame{};

    // Called by the trigger volumes. Ignores everything but vehicles.
    static void Report(TriggerType type, bool isOnEnter, ITriggerHandler* handler, engine::Collider& other);
    static void SortAndProcessTriggerEvents();

    static void Clear() { eventsFromLastFrame.clear(); }
    // Queued contacts are dropped when a run begins or ends, and when the level is restored or cleared.
    static constexpr auto OnEnterSim = Clear, OnStartSimulation = Clear, OnExitSim = Clear;
    static constexpr auto Restore = Clear, DestroyAll = Clear;
};
