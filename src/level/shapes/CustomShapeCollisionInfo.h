#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "physics/math/Layer.h"
#include "physics/math/shapes/PolygonShape.h"

class CustomShape;

namespace KeloPhysics::Scene {

// Makes the custom shape on its object solid: it falls freely, turns about one pin, or is held by more.
class CustomShapeCollisionInfo : public engine::Component {
    FIELDS(CustomShapeCollisionInfo)
    // The new body's object. None here and below when the outline crosses itself.
    engine::SceneObject* OnAddedToWorld();
    std::vector<PolygonShape> CreatePolygonShapes_ForBuildMode();  // in the world

    engine::SceneObject* CreateRigidBodyInPhysics(bool isDynamic);
    static engine::SceneObject* CreateRigidBodyWithShape(const engine::SceneObject& owner,
                                                         std::vector<Vec2> pointsInWorld,
                                                         Layer collisionLayer);
    // Turns the outline round where it runs counter-clockwise.
    static bool VerifyAndFixVerts(std::vector<Vec2>& pointsInWorld);

  private:
    static void AddPin(engine::SceneObject& body, const CustomShape& shape);
    static void AddAnchors(engine::SceneObject& body, const CustomShape& shape);
};

}  // namespace KeloPhysics::Scene
