#pragma once

#include <memory>

#include "engine/content/LazyAsset.h"
#include "engine/picking/Collider.h"

namespace engine {

class Mesh;

// The surface of a mesh. Rays hit it only from outside. The inside of the mesh is hollow and touches nothing.
class MeshCollider : public Collider {
  public:
    FIELDS(MeshCollider)
    LazyAsset<Mesh> m_Mesh;

    bool IsHitBy(const Ray& ray, float reach, float& distance) const override;
    Vector3 ClosestPoint(Vector3 point) const override;
    bool Touches(const ConvexShape& shape) const override;
    bool Touches(const Collider& other) const override;

  protected:
    Box Bounds() const override;

  private:
    template <class Test>
    bool AnyTriangle(Test test) const;  // in world coordinates
};

}  // namespace engine
