#pragma once

#include <cstdint>

namespace engine {

class Collider;

// A component that hears what touches the trigger volumes of its object, other triggers apart. Every fixed
// step ends with these calls: one Entered for a new touch, then a Stayed for each further step. They may
// destroy anything.
class TriggerListener {
  public:
    virtual ~TriggerListener() = default;
    virtual void TriggerEntered(Collider& other) = 0;
    virtual void TriggerStayed(Collider& other) = 0;
    // As bits. What lies on others is not even looked at: a large bridge has thousands of colliders.
    virtual uint32_t HeardLayers() const { return ~0u; }
};

void ReportTriggers();  // for the frame loop

}  // namespace engine
