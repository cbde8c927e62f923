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

// The base class of solid objects that never move, such as rocks: a mesh, and an outline for collisions.
class SolidObject : public LevelObject {
    FIELDS(SolidObject)
    engine::Ref<engine::MeshRenderer> m_MeshRenderer;
    engine::Ref<engine::MeshCollider> m_MeshCollider;
    engine::Ref<KeloPhysics::Scene::PlaceableCollisionInfo> m_CollisionInfo;
    // In world space, as of the last call of UpdatePolygonShapes.
    std::vector<KeloPhysics::PolygonShape> m_PolygonShapes;

    void UpdatePolygonShapes();
    bool OverlapsPolygonShape(const KeloPhysics::PolygonShape& shape) const;
    bool OverlapsRect(const engine::Rect& rect) const;
    void AddToSimulation();
    void DisableOutline();
    void Place(engine::Vector3 pos, engine::Vector3 scale);  // a scale of zero keeps the present scale

  protected:
    void ShowMesh(bool shown);
};
