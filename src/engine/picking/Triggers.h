#pragma once

#include <cstdint>

namespace engine {

class Collider;

// Implemented by components that react when something touches the trigger colliders of their object. Other
// triggers don't count. After each fixed step, TriggerEntered is called once for a new contact and
// TriggerStayed for each contact that goes on. Both may destroy any object.
class TriggerListener {
  public:
    virtual ~TriggerListener() = default;
    virtual void TriggerEntered(Collider& other) = 0;
    virtual void TriggerStayed(Collider& other) = 0;
    // A bit mask of the layers whose colliders are reported. Fewer layers save time, because a large bridge
    // has thousands of colliders.
    virtual uint32_t TriggerLayers() const { return ~0u; }
};

void ReportTriggers();  // called by the frame loop

}  // namespace engine
