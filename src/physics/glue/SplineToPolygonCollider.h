#pragma once

#include <string_view>
#include <vector>

#include "physics/math/Layer.h"
#include "physics/math/shapes/PolygonShape.h"

namespace engine {
class SceneObject;
class SplineCurve;
}  // namespace engine

// Makes the things of a level solid. Their outlines become bodies that never move. The scene object of such a
// body is a sibling of the thing's own object. It is switched off: the body joins the world once it is
// switched on.
namespace KeloPhysics::Scene::SplineToPolygonCollider {

// Makes one body with a collider for each outline, which `isFlipped` mirrors. Returns null if there are no
// outlines.
engine::SceneObject* BuildRigidBodyFromSplines(const std::vector<engine::SplineCurve*>& splines, Layer layer,
                                               bool isFlipped);
// Makes the ground from a surface down to height 0. The surface runs from one end of the level to x = 0 of
// its object, and ends exactly there with zeroXOnLastElem.
engine::SceneObject& BuildRigidTerrainFromSurfaceSpline(const engine::SplineCurve& spline, bool isFlipped,
                                                        bool zeroXOnLastElem);

// The steps of the two functions above, for other things of a level.
engine::SceneObject& MakeBody(std::string_view name, const engine::SceneObject& owner,
                              bool requestFullRecollision);
engine::SceneObject& AddCollider(engine::SceneObject& body, Layer layer, float radius);
void AddOutline(engine::SceneObject& body, Layer layer, const std::vector<Vec2>& pointsInWorld);

// To find out what overlaps while nothing is simulated: returns the shapes that the body would get, in world
// coordinates, and destroys the body.
std::vector<PolygonShape> ExtractPolygonShapes(engine::SceneObject* body);

}  // namespace KeloPhysics::Scene::SplineToPolygonCollider
