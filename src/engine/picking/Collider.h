#pragma once

#include <cstdint>

#include "engine/math/Box.h"
#include "engine/picking/ConvexShape.h"
#include "engine/scene/Component.h"

namespace engine {

struct Ray {
    Vector3 origin;
    Vector3 direction;  // of length 1
};

struct RayHit {
    class Collider* collider = nullptr;
    Vector3 point;
    float distance = 0.0f;
};

// A volume for picking and for triggers; the physics of the game has bodies of its own. Nothing is stored
// about the world: every question looks at the object's pose and the fields as they are at that moment.
class Collider : public Component {
  public:
    FIELDS(Collider)
    bool m_IsTrigger = false;  // tells the TriggerListeners of its object who is inside

    void Enabled() override;
    void Disabled() override;

    Box WorldBounds() const { return IsOn() ? Bounds() : Box(); }
    virtual Box Bounds() const = 0;  // also while it is off
    // Where the ray enters it, no further than `reach`. Not when the ray starts inside.
    virtual bool IsHitBy(const Ray& ray, float reach, float& distance) const = 0;
    virtual Vector3 ClosestPoint(Vector3 point) const = 0;  // the point itself when it lies inside
    virtual bool Touches(const ConvexShape& shape) const = 0;
    virtual bool Touches(const Collider& other) const = 0;

    uint64_t Serial() const { return m_Serial; }  // a new one each time it is switched on

  private:
    uint64_t m_Serial = 0;
};

}  // namespace engine
