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

// Base class of rocks, flying objects and support pillars: obstacles that never move. Each has a mesh, and an
// outline with which vehicles and the bridge collide.
class SolidObject : public LevelObject {
    FIELDS(SolidObject)
    engine::Ref<engine::MeshRenderer> m_MeshRenderer;
    engine::Ref<engine::MeshCollider> m_MeshCollider;
    engine::Ref<KeloPhysics::Scene::PlaceableCollisionInfo> m_CollisionInfo;
    // In world coordinates. UpdatePolygonShapes has to be called after each move.
    std::vector<KeloPhysics::PolygonShape> m_PolygonShapes;

    void UpdatePolygonShapes();
    bool OverlapsPolygonShape(const KeloPhysics::PolygonShape& shape) const;
    bool OverlapsRect(const engine::Rect& rect) const;
    void AddToSimulation();
    void DisableOutline();
    void Place(engine::Vector3 pos, engine::Vector3 scale);  // ignores a `scale` of zero

  protected:
    void ShowMesh(bool shown);
};
