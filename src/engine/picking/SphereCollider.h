#pragma once

#include "engine/picking/Collider.h"

namespace engine {

class SphereCollider : public Collider {
  public:
    FIELDS(SphereCollider)
    Vector3 m_Center;  // in the object's own space, as is the radius; the largest scale stretches it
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
