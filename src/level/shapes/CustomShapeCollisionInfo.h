#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "physics/math/Layer.h"
#include "physics/math/shapes/PolygonShape.h"

class CustomShape;

namespace KeloPhysics::Scene {

// Builds the physics body of the CustomShape on the same object. The body falls freely, turns about one pin,
// or is fixed by more than one.
class CustomShapeCollisionInfo : public engine::Component {
    FIELDS(CustomShapeCollisionInfo)
    // Returns the object of the new body. This function and CreateRigidBodyInPhysics return null if the
    // outline crosses itself.
    engine::SceneObject* OnAddedToWorld();
    std::vector<PolygonShape> CreatePolygonShapes_ForBuildMode();  // in world space

    engine::SceneObject* CreateRigidBodyInPhysics(bool isDynamic);
    static engine::SceneObject* CreateRigidBodyWithShape(const engine::SceneObject& owner,
                                                         std::vector<Vec2> pointsInWorld,
                                                         Layer collisionLayer);
    // Makes an outline clockwise if it is counter-clockwise. Returns false if it is no valid polygon.
    static bool VerifyAndFixVerts(std::vector<Vec2>& pointsInWorld);

  private:
    static void AddPin(engine::SceneObject& body, const CustomShape& shape);
    static void AddAnchors(engine::SceneObject& body, const CustomShape& shape);
};

}  // namespace KeloPhysics::Scene
