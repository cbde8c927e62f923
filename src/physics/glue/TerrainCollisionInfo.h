#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "physics/math/shapes/PolygonShape.h"

namespace KeloPhysics::Scene {

// Makes an island of the terrain solid. Its surface is a spline on the same object.
class TerrainCollisionInfo : public engine::Component {
    FIELDS(TerrainCollisionInfo)
    bool setLastVertexXToZero = false;  // the surface ends exactly at x = 0 of this object

    // Makes the body and returns its object, or null if there is no surface.
    engine::SceneObject* OnAddedToWorld(bool isFlipped);
    // The shapes in world coordinates, without making the terrain solid.
    std::vector<PolygonShape> CreatePolygonShapes_ForBuildMode(bool isFlipped);

  private:
    engine::SceneObject* BuildBody(bool isFlipped) const;
};

}  // namespace KeloPhysics::Scene
