#pragma once

#include <string_view>
#include <vector>

#include "physics/math/Layer.h"
#include "physics/math/shapes/PolygonShape.h"

namespace engine {
class SceneObject;
class SplineCurve;
}  // namespace engine

// Makes the things of a level solid: bodies without mass, from the outlines that they are drawn with. Each
// body stands beside the object that it belongs to.
namespace KeloPhysics::Scene::SplineToPolygonCollider {

// One body with a collider for each outline; none without outlines. A flipped object shows them in the
// mirror.
engine::SceneObject* BuildRigidBodyFromSplines(const std::vector<engine::SplineCurve*>& splines, Layer layer,
                                               bool isFlipped);
// The ground below a surface, down to height 0. The surface runs from an end of the level to x = 0, which it
// reaches exactly where asked to.
engine::SceneObject& BuildRigidTerrainFromSurfaceSpline(const engine::SplineCurve& spline, bool isFlipped,
                                                        bool zeroXOnLastElem);

// What such bodies are made of.
engine::SceneObject& MakeBody(std::string_view name, const engine::SceneObject& owner,
                              bool requestFullRecollision);
engine::SceneObject& AddCollider(engine::SceneObject& body, Layer layer, float radius);
void AddOutline(engine::SceneObject& body, Layer layer, const std::vector<Vec2>& pointsInWorld);

// For tests of overlap while nothing is simulated: the shapes that the body would get, in the world.
// Destroys it.
std::vector<PolygonShape> TakePolygonShapes(engine::SceneObject* body);

}  // namespace KeloPhysics::Scene::SplineToPolygonCollider
