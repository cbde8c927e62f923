/*
 * Builds bodies out of scene objects: a body object, below it one object per collider, and below
 * that one child per corner, which PolygonCollider later reads as its outline. Placeables get
 * their outlines in world coordinates and unrounded, while terrain gets a closed area made of its
 * surface and two lower corners. The body stays switched off until the caller activates it or has
 * its shapes extracted.
 */
#include "physics/glue/SplineToPolygonCollider.h"

#include <algorithm>

#include "engine/math/Numbers.h"
#include "engine/math/SplineCurve.h"
#include "engine/scene/SceneObject.h"
#include "physics/bodies/Rigidbody.h"
#include "physics/glue/PolygonCollider.h"

namespace KeloPhysics::Scene::SplineToPolygonCollider {

using engine::SceneObject;
using engine::SplineCurve;
using engine::Vector3;

namespace {

constexpr float TerrainRadius = 0.1f;       // metres by which the collider of terrain is rounded
constexpr float MinPointDistance = 0.001f;  // metres; points that are nearer count as one
// Vertices are named by number. Those of other outlines begin at 2, as the surface of terrain does, where the
// vertices 0 and 1 are the lower corners.
constexpr int FirstSurfaceNumber = 2;

std::vector<Vec2> PointsOf(const SplineCurve& spline) {
    std::vector<Vec2> points;
    for (const engine::SplinePoint& point : spline.m_Points) points.emplace_back(Vec2(point.position));
    return points;
}

SceneObject& AddVertex(SceneObject& collider, int number) {
    // The zero keeps names below 100 in numeric order: 2 gives "Vert 02", 12 gives "Vert 12".
    const std::string digits = std::to_string(number);
    return SceneObject::Make((number < 10 ? "Vert 0" : "Vert ") + digits, &collider);
}

std::vector<Vec2> OutlineInWorld(const SplineCurve& spline, bool isFlipped) {
    const engine::Transform& pose = spline.GetTransform();
    std::vector<Vec2> points = PointsOf(spline);
    for (Vec2& point : points)
        point = Vec2(pose.PointToWorld(Vector3(isFlipped ? -point.x : point.x, point.y)));
    // A closed spline may end where it began. The doubled corner would make a side of length zero.
    if (points.size() > 1 && Distance(points.front(), points.back()) < MinPointDistance) points.pop_back();
    // Seen in a mirror an outline runs the other way round.
    const Vector3 scale = pose.Scale();
    // Two mirrorings cancel out: with scale (-1, 1) and isFlipped, the order stays as it is.
    if ((scale.x * scale.y < 0.0f) != isFlipped) std::reverse(points.begin(), points.end());
    return points;
}

// The surface of terrain from left to right. The points are lower by the radius that the collider adds again,
// and with zeroXOnLastElem, both ends are as much nearer to each other.
std::vector<Vec2> SurfaceOf(const SplineCurve& spline, bool isFlipped, bool zeroXOnLastElem) {
    // Needs at least one point, which the caller checks, as the first and last are accessed below.
    std::vector<Vec2> surface = PointsOf(spline);
    for (Vec2& point : surface) point.y -= TerrainRadius;
    if (zeroXOnLastElem) {
        // For a surface from x = -50 to 0 the inset is -0.1, so the ends move to -49.9 and -0.1.
        // The radius of the collider then brings them back to -50 and 0.
        const float inset = TerrainRadius * engine::Sign(surface.front().x);
        surface.back().x = inset;
        surface.front().x -= inset;
    }
    if (isFlipped) std::reverse(surface.begin(), surface.end());
    // A flipped surface from -50 to 0 has just been reversed to run from 0 to -50. Negating x
    // makes it run from 0 to 50, again left to right.
    if (surface.back().x < surface.front().x)
        for (Vec2& point : surface) point.x = -point.x;
    // Going backwards, an erased point doesn't shift those still to be visited. Of two near points
    // the later one stays, so the right end is kept.
    for (size_t i = surface.size() - 1; i-- > 0;)
        if (Distance(surface[i], surface[i + 1]) < MinPointDistance) surface.erase(surface.begin() + i);
    return surface;
}

}  // namespace

SceneObject& MakeBody(std::string_view name, const SceneObject& owner, bool requestFullRecollision) {
    SceneObject& body = SceneObject::Make(name, owner.Parent());
    // Switched off before the rigid body is added, so that it can't join the world half built.
    body.SetActive(false);
    // The owner's rotation is not taken over. World outlines already contain it.
    body.transform.SetPositionAndRotation(owner.transform.Position(), {});
    body.Add<Rigidbody>([&](Rigidbody& rigidbody) {
        rigidbody._mass = 0.0f;
        rigidbody.requestFullRecollision = requestFullRecollision;
    });
    return body;
}

SceneObject& AddCollider(SceneObject& body, Layer layer, float radius) {
    SceneObject& object = SceneObject::Make("KeloCollider", &body);
    object.Add<PolygonCollider>([&](PolygonCollider& collider) {
        collider.layer = layer;
        collider.radius = radius;
    });
    return object;
}

void AddOutline(SceneObject& body, Layer layer, const std::vector<Vec2>& pointsInWorld) {
    SceneObject& collider = AddCollider(body, layer, 0.0f);
    int number = FirstSurfaceNumber;
    for (Vec2 point : pointsInWorld) AddVertex(collider, number++).transform.SetPosition({point.x, point.y});
}

SceneObject* BuildRigidBodyFromSplines(const std::vector<SplineCurve*>& splines, Layer layer,
                                       bool isFlipped) {
    if (splines.empty()) return nullptr;
    SceneObject& body = MakeBody("RB Placeable", splines.front()->Object(), true);
    for (const SplineCurve* spline : splines) AddOutline(body, layer, OutlineInWorld(*spline, isFlipped));
    return &body;
}

SceneObject& BuildRigidTerrainFromSurfaceSpline(const SplineCurve& spline, bool isFlipped,
                                                bool zeroXOnLastElem) {
    SceneObject& body = MakeBody("RB Terrain", spline.Object(), true);
    if (spline.m_Points.empty()) return body;
    SceneObject& collider = AddCollider(body, Layer::Terrain, TerrainRadius);
    const std::vector<Vec2> surface = SurfaceOf(spline, isFlipped, zeroXOnLastElem);
    int number = 0;
    // First the right, then the left lower corner. Followed by the surface from left to right,
    // they close the outline clockwise.
    for (float x : {surface.back().x, surface.front().x}) {
        engine::Transform& corner = AddVertex(collider, number++).transform;
        corner.SetLocalPosition({x, 0.0f});
        const Vector3 position = corner.Position();
        // The height is set in world coordinates, whatever the height of the object. The radius
        // extends the collider downwards by as much, so its underside lies at 0.
        corner.SetPosition({position.x, TerrainRadius, position.z});
    }
    for (Vec2 point : surface) AddVertex(collider, number++).transform.SetLocalPosition({point.x, point.y});
    return body;
}

std::vector<PolygonShape> ExtractPolygonShapes(SceneObject* body) {
    std::vector<PolygonShape> shapes;
    if (!body) return shapes;
    // The body is still switched off, so a search among active objects alone would miss its
    // colliders.
    for (const PolygonCollider* collider : body->GetAllBelow<PolygonCollider>(engine::InactiveToo))
        for (PolygonShape& shape : collider->CreateConvexPolygons({}, false))
            shapes.push_back(std::move(shape));
    body->DestroyNow();
    return shapes;
}

}  // namespace KeloPhysics::Scene::SplineToPolygonCollider
