#pragma once

#include "engine/picking/Collider.h"

namespace engine {

// A sphere for picking and triggers.
class SphereCollider : public Collider {
  public:
    FIELDS(SphereCollider)
    // m_Center and m_Radius are in the object's local space; the radius is multiplied by the object's largest
    // scale.
    Vector3 m_Center;
    float m_Radius = 0.5f;

    bool IsHitBy(const Ray& ray, float reach, float& distance) const override;
    Vector3 ClosestPoint(Vector3 point) const override;
    bool Touches(const ConvexShape& shape) const override;
    bool Touches(const Collider& other) const override;

  protected:
    Box Bounds() const override;

  private:
    Vector3 WorldCenter() const;
    float WorldRadius() const;
    bool Reaches(Vector3 point) const;
};

}  // namespace engine
