#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "physics/math/Layer.h"
#include "physics/math/shapes/PolygonShape.h"

namespace KeloPhysics::Scene {

// Makes a rock, pillar or flying object solid, with the outlines on its object.
class PlaceableCollisionInfo : public engine::Component {
    FIELDS(PlaceableCollisionInfo)
    Layer layer{};
    bool isFlipped = false;

    void OnAddedToWorld();
    std::vector<PolygonShape> CreatePolygonShapes_ForBuildMode();  // in the world

  private:
    engine::SceneObject* BuildBody() const;
};

}  // namespace KeloPhysics::Scene
