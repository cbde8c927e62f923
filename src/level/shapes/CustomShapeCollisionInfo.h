#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "physics/math/Layer.h"
#include "physics/math/shapes/PolygonShape.h"

class CustomShape;

namespace KeloPhysics::Scene {

// Creates the physics body of the CustomShape on the same object. With no pin the body falls freely, with one
// pin it turns around it, with more it is fixed.
class CustomShapeCollisionInfo : public engine::Component {
    FIELDS(CustomShapeCollisionInfo)
    // Returns the object of the new body. Like the other functions that create a body, it returns null if the
    // outline crosses itself.
    engine::SceneObject* OnAddedToWorld();
    std::vector<PolygonShape> CreatePolygonShapes_ForBuildMode();  // in world coordinates

    engine::SceneObject* CreateRigidBodyInPhysics(bool isDynamic);
    static engine::SceneObject* CreateRigidBodyWithShape(const engine::SceneObject& owner,
                                                         std::vector<Vec2> pointsInWorld,
                                                         Layer collisionLayer);
    // Makes the points run clockwise. Returns false if the outline is not a valid polygon.
    static bool VerifyAndFixVerts(std::vector<Vec2>& pointsInWorld);

  private:
    static void AddPin(engine::SceneObject& body, const CustomShape& shape);
    static void AddAnchors(engine::SceneObject& body, const CustomShape& shape);
};

}  // namespace KeloPhysics::Scene
