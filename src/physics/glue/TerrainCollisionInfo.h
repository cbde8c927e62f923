#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "physics/math/shapes/PolygonShape.h"

namespace KeloPhysics::Scene {

// Makes an island of the terrain solid, below the surface line on its object.
class TerrainCollisionInfo : public engine::Component {
    FIELDS(TerrainCollisionInfo)
    bool setLastVertexXToZero = false;

    // The new body's object, or none without a surface.
    engine::SceneObject* OnAddedToWorld(bool isFlipped);
    std::vector<PolygonShape> CreatePolygonShapes_ForBuildMode(bool isFlipped);  // in the world
};

}  // namespace KeloPhysics::Scene
