#pragma once

#include "engine/picking/Collider.h"

namespace engine {

class BoxCollider : public Collider {
  public:
    FIELDS(BoxCollider)
    Vector3 m_Center;  // in the object's own space, as is the size
    Vector3 m_Size{1.0f, 1.0f, 1.0f};

    bool IsHitBy(const Ray& ray, float reach, float& distance) const override;
    bool IsHitBy(const Ray& ray, float reach, float& distance, float thicker) const;  // in its own y
    Vector3 ClosestPoint(Vector3 point) const override { return Shape().ClosestPoint(point); }
    bool Touches(const ConvexShape& shape) const override { return AreTouching(Shape(), shape); }
    bool Touches(const Collider& other) const override { return other.Touches(Shape()); }

  protected:
    Box Bounds() const override { return Shape().Bounds(); }

  private:
    ConvexShape Shape() const;
    Vector3 Extents() const;
};

// Where a ray enters a box that stands at the origin. Not when it starts inside.
bool RayEntersBox(const Ray& ray, Vector3 extents, float reach, float& distance);

}  // namespace engine
