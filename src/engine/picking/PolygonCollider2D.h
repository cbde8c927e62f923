#pragma once

#include <vector>

#include "engine/math/Box.h"
#include "engine/scene/Component.h"

namespace engine {

// A flat outline for picking. These are a set of their own: rays in space don't see them.
class PolygonCollider2D : public Component {
  public:
    FIELDS(PolygonCollider2D)
    std::vector<Vector2> m_Points;  // one ring, in the object's own space

    void Enabled() override;
    void Disabled() override;

    Box WorldBounds() const;
    bool Contains(Vector2 point) const;
    // Where a flat ray meets the outline. One that starts inside meets it at once, so that a direction of
    // (0, 0) asks for what lies under a point.
    bool IsHitBy(Vector2 origin, Vector2 direction, float reach, float& distance) const;

  private:
    Vector2 WorldPoint(size_t number) const;
};

}  // namespace engine
