#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "physics/math/shapes/PolygonShape.h"

namespace KeloPhysics::Scene {

// Makes an island of the terrain solid. Its surface is a spline on the same object.
class TerrainCollisionInfo : public engine::Component {
    FIELDS(TerrainCollisionInfo)
    bool setLastVertexXToZero = false;

    // The new body's object, or none without a surface.
    engine::SceneObject* OnAddedToWorld(bool isFlipped);
    // In world coordinates, without making it solid.
    std::vector<PolygonShape> CreatePolygonShapes_ForBuildMode(bool isFlipped);
};

}  // namespace KeloPhysics::Scene
