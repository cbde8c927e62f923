#pragma once

#include <cstdint>

#include "engine/math/Box.h"
#include "engine/picking/ConvexShape.h"
#include "engine/scene/Component.h"

namespace engine {

// A half-line, for example from the camera through the pointer.
struct Ray {
    Vector3 origin;
    Vector3 direction;  // of length 1
};

// The place at which a ray enters a collider.
struct RayHit {
    class Collider* collider = nullptr;
    Vector3 point;
    float distance = 0.0f;
};

// Base of the volumes for picking and for triggers. They have no effect on the physics, which has its own
// bodies. A collider caches nothing: each call uses the object's current transform and fields.
class Collider : public Component {
  public:
    FIELDS(Collider)
    bool m_IsTrigger = false;  // reports the colliders that touch it to the TriggerListeners of its object

    void Enabled() override;
    void Disabled() override;

    // An empty box while the collider is inactive.
    Box WorldBounds() const { return IsActiveAndEnabled() ? Bounds() : Box(); }
    virtual Box Bounds() const = 0;  // also while the collider is inactive
    // Returns whether the ray enters the collider within `reach`, and at which distance. False if the ray
    // starts inside.
    virtual bool IsHitBy(const Ray& ray, float reach, float& distance) const = 0;
    virtual Vector3 ClosestPoint(Vector3 point) const = 0;  // returns `point` itself if that is inside
    virtual bool Touches(const ConvexShape& shape) const = 0;
    virtual bool Touches(const Collider& other) const = 0;

    uint64_t Serial() const { return m_Serial; }  // a new number each time the collider becomes active

  private:
    uint64_t m_Serial = 0;
};

}  // namespace engine
