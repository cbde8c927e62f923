#pragma once

#include <vector>

#include "engine/math/Rect.h"
#include "engine/math/Vector3.h"
#include "level/objects/LevelObject.h"
#include "physics/math/shapes/PolygonShape.h"

namespace engine {
class MeshCollider;
class MeshRenderer;
}  // namespace engine
namespace KeloPhysics::Scene {
class PlaceableCollisionInfo;
}

// A ready-made obstacle that never moves: a mesh, and the outline that things bump into.
class SolidObject : public LevelObject {
    FIELDS(SolidObject)
    engine::Ref<engine::MeshRenderer> m_MeshRenderer;
    engine::Ref<engine::MeshCollider> m_MeshCollider;
    engine::Ref<KeloPhysics::Scene::PlaceableCollisionInfo> m_CollisionInfo;
    std::vector<KeloPhysics::PolygonShape> m_PolygonShapes;  // in the world, as of the last update

    void UpdatePolygonShapes();
    bool OverlapsPolygonShape(const KeloPhysics::PolygonShape& shape) const;
    bool OverlapsRect(const engine::Rect& rect) const;
    void AddToSimulation();
    void DisableOutline();
    void Place(engine::Vector3 pos, engine::Vector3 scale);  // a scale of zero leaves the present one

  protected:
    void ShowMesh(bool shown);
};
