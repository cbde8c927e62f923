#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "physics/math/Layer.h"
#include "physics/math/shapes/PolygonShape.h"

namespace KeloPhysics::Scene {

// Makes a rock, pillar or flying object solid. Its outlines are splines on the same object.
class PlaceableCollisionInfo : public engine::Component {
    FIELDS(PlaceableCollisionInfo)
    Layer layer{};
    bool isFlipped = false;

    void OnAddedToWorld();
    // The shapes in world coordinates, without making the object solid.
    std::vector<PolygonShape> CreatePolygonShapes_ForBuildMode();

  private:
    engine::SceneObject* BuildBody() const;
};

}  // namespace KeloPhysics::Scene
