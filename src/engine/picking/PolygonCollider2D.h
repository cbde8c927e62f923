#pragma once

#include <vector>

#include "engine/math/Box.h"
#include "engine/scene/Component.h"

namespace engine {

// A polygon in the level's plane, for picking. 2D and 3D colliders are separate: 3D rays don't hit this one.
class PolygonCollider2D : public Component {
  public:
    FIELDS(PolygonCollider2D)
    std::vector<Vector2> m_Points;  // the corners in order, in the object's local space

    void Enabled() override;
    void Disabled() override;

    Box WorldBounds() const;
    bool Contains(Vector2 point) const;
    // Returns whether a 2D ray meets the outline within `reach`, and at which distance. That is 0 if the ray
    // starts inside. So a direction of (0, 0) tells whether the point `origin` is inside.
    bool IsHitBy(Vector2 origin, Vector2 direction, float reach, float& distance) const;

  private:
    Vector2 WorldPoint(size_t index) const;
};

}  // namespace engine
