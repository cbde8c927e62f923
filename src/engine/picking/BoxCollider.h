#pragma once

#include "engine/picking/Collider.h"

namespace engine {

// A box for picking and triggers, which turns and scales with its object.
class BoxCollider : public Collider {
  public:
    FIELDS(BoxCollider)
    Vector3 m_Center;  // m_Center and m_Size are in the object's local space
    Vector3 m_Size{1.0f, 1.0f, 1.0f};

    bool IsHitBy(const Ray& ray, float reach, float& distance) const override;
    // With its height (local y) multiplied by `heightFactor`.
    bool IsHitBy(const Ray& ray, float reach, float& distance, float heightFactor) const;
    Vector3 ClosestPoint(Vector3 point) const override { return Shape().ClosestPoint(point); }
    bool Touches(const ConvexShape& shape) const override { return AreTouching(Shape(), shape); }
    bool Touches(const Collider& other) const override { return other.Touches(Shape()); }

  protected:
    Box Bounds() const override { return Shape().Bounds(); }

  private:
    ConvexShape Shape() const;
    Vector3 Extents() const;
};

// Returns whether a ray enters a box at the origin within `reach`, and at which distance. False if the ray
// starts inside the box.
bool RayEntersBox(const Ray& ray, Vector3 extents, float reach, float& distance);

}  // namespace engine
