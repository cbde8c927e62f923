#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/Component.h"
#include "foundation/Lives.h"

namespace engine {
class Collider;
}

enum class TriggerType : uint8_t { Checkpoint = 0, VehicleStop = 1 };

// What a vehicle can drive into.
class ITriggerHandler {
  public:
    virtual int indexInScene() const = 0;
    virtual engine::Transform& transform() const = 0;
    virtual engine::Component& asObject() = 0;
    virtual void DoOnTriggerStay(engine::Collider* other, bool enter) = 0;

  protected:
    ~ITriggerHandler() = default;
};

struct TriggerEventInfo {
    TriggerType type;
    bool isOnEnter;
    ITriggerHandler* triggerHandler;  // valid while its object is
    engine::Ref<engine::Component> handlerObject;
    engine::Ref<engine::Collider> other;

    TriggerEventInfo(TriggerType type, bool isEnter, ITriggerHandler& handler, engine::Collider& other);
    int CompareTo(const TriggerEventInfo& event) const;
};

// The scene reports contacts in the order in which their volumes were switched on. That must not decide a
// run, so they wait here for the next step and are then handled in an order of their own.
class TriggerCallbackManager {
  public:
    static inline bool doDelayAndSortTriggerEvents = true;
    static inline OfRun<std::vector<TriggerEventInfo>> eventsFromLastFrame{};

    // For the volumes. Only vehicles count.
    static void Report(TriggerType type, bool isOnEnter, ITriggerHandler* handler, engine::Collider& other);
    static void SortAndProcessTriggerEvents();

    static void Clear() { eventsFromLastFrame.clear(); }
    // What waits means nothing any more once a run begins or ends, or its level is put back or cleared.
    static constexpr auto OnEnterSim = Clear, OnStartSimulation = Clear, OnExitSim = Clear;
    static constexpr auto Restore = Clear, DestroyAll = Clear;
};
