/*
 * Turns an outline into the convex polygons that the physics works with. The corners are first
 * gathered in world coordinates and moved into the frame of the body or trigger, then cut into
 * convex pieces, and each piece becomes a shape with the scaled radius. ConvertToShapes does this
 * for a whole tree of objects and removes the colliders it has used up. The gizmos draw from the
 * same corners.
 */
#include "physics/glue/PolygonCollider.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "foundation/scene/TransformExtension.h"
#include "physics/math/GlDrawer.h"
#include "physics/math/shapes/ConvexDecomposer.h"
#include "physics/math/shapes/PolygonUtil.h"
#include "physics/math/shapes/SurfaceMaterial.h"

namespace KeloPhysics::Scene {

using Kelo::Geometry::PolygonUtil::SubdivideConvexShapeVertices_ForMultipleShapes;
using Kelo::Physics::ConvexDecomposer::ConvexPartition;
using Viewers::GlDrawer;

FIELDS_OF(PolygonCollider, outline, radius, physicsMaterial, layer)

std::vector<Vec2> PolygonCollider::VerticesIn(const Transform2& shapeOrigin, bool flipSourceVertexX) const {
    std::vector<Vec2> vertices;
    // The mirroring happens in world coordinates, before the corner moves into the frame of
    // shapeOrigin: a corner at world x = 3 becomes -3 and is only then transformed.
    const auto add = [&](engine::Vector3 inWorld) {
        vertices.push_back(shapeOrigin.InvMul(Vec2(flipSourceVertexX ? -inWorld.x : inWorld.x, inWorld.y)));
    };
    for (const engine::Vector2 corner : outline) add(GetTransform().PointToWorld(corner));
    for (const engine::SceneObject* vertex : Object().Children()) add(vertex->transform.Position());
    return vertices;
}

PolygonShape PolygonCollider::MakeShape(std::vector<Vec2> vertices) const {
    PolygonShape shape;
    shape.SetFromPointCloud(std::move(vertices));
    shape.radius = ScaledRadius();
    return shape;
}

float PolygonCollider::ScaledRadius() const {
    // A rounding can't be stretched along one axis, so the largest factor counts: radius 0.1 at
    // scale (2, 1, 1) gives 0.2.
    const engine::Vector3 scale = GetTransform().Scale();
    return radius * std::max({scale.x, scale.y, scale.z});
}

PolygonShape PolygonCollider::CreatePolygon(const Transform2& shapeOrigin, bool flipSourceVertexX) const {
    return MakeShape(VerticesIn(shapeOrigin, flipSourceVertexX));
}

std::vector<PolygonShape> PolygonCollider::CreateConvexPolygons(const Transform2& shapeOrigin,
                                                                bool flipSourceVertexX) const {
    std::vector<Vec2> vertices = VerticesIn(shapeOrigin, flipSourceVertexX);
    std::vector<PolygonShape> shapes;
    if (vertices.empty()) return shapes;
    // Up to three corners can't form a dent, so they skip the partition.
    if (vertices.size() <= 3) {
        shapes.push_back(MakeShape(std::move(vertices)));
        return shapes;
    }
    std::vector<std::vector<Vec2>> pieces = ConvexPartition(std::move(vertices));
    // A convex piece may still have more corners than one shape can hold, so it is divided
    // further.
    SubdivideConvexShapeVertices_ForMultipleShapes(pieces, PolygonShape::MaxNumVertices);
    for (std::vector<Vec2>& piece : pieces) {
        // The pieces run counter-clockwise, shapes clockwise.
        std::reverse(piece.begin(), piece.end());
        shapes.push_back(MakeShape(std::move(piece)));
    }
    return shapes;
}

void PolygonCollider::ConvertToShapes(engine::SceneObject& object, const Transform2& shapeOrigin,
                                      const std::function<void(const PolygonCollider&, PolygonShape)>& add) {
    for (PolygonCollider* collider : object.GetAllBelow<PolygonCollider>()) {
        // An object that is already destroyed can still turn up in the list and must not add
        // shapes.
        if (collider->Object().IsDestroyed()) continue;
        for (PolygonShape& shape : collider->CreateConvexPolygons(shapeOrigin, false))
            add(*collider, std::move(shape));
        // A collider further down goes with its whole object, corners included. The root object
        // has to survive, so there only its children and the collider itself are removed.
        if (&collider->Object() != &object) {
            collider->Object().Destroy();
            continue;
        }
        Common::Extension::DestroyAllChildren(object);
        collider->DestroyNow();
    }
}

namespace {

// The normal of a side that points away from the centre. Zero if the line of the side goes through the
// centre.
Vec2 OutwardFrom(Vec2 centre, Vec2 from, Vec2 to) {
    const Vec2 side = to - from, inward = centre - from;
    // Also catches sides of length zero, which would divide by zero below, and NaN, for which the
    // negated comparison is true.
    if (!(Cross(side, inward) * Cross(side, inward) > 1e-12f)) return Vec2::zero;
    // Subtracting inward from its projection on the side leaves the perpendicular part that points
    // away from the centre. For a side from (0, 0) to (2, 0) and the centre (1, 1), that is (1, 0)
    // - (1, 1) = (0, -1).
    return (side * (Dot(side, inward) / side.sqrMagnitude()) - inward).normalized();
}

void DrawLine(Vec2 from, Vec2 to) {
    GlDrawer::DrawLine({from.x, from.y}, {to.x, to.y});
}

}  // namespace

void PolygonCollider::DrawGizmos() const {
    const std::vector<Vec2> vertices = VerticesIn({}, false);
    if (vertices.empty()) return;
    Vec2 centre;
    for (Vec2 vertex : vertices) centre += vertex * (1.0f / static_cast<float>(vertices.size()));
    for (size_t i = 0; i < vertices.size(); i++) {
        const Vec2 from = vertices[i], to = vertices[(i + 1) % vertices.size()];
        const Vec2 offset = OutwardFrom(centre, from, to) * ScaledRadius();
        // From (0, 1) to (1, 0) around the centre (0, 0) the cross product is -1, which is
        // clockwise. Zero counts as clockwise too, so a single corner stays white.
        const bool isClockwise = Cross(from - centre, to - from) <= 0.0f;
        GlDrawer::SetColor(isClockwise ? engine::Color::White() : engine::Color(1.0f, 0.0f, 0.0f));
        DrawLine(from + offset, to + offset);
        GlDrawer::SetColor(engine::Color::White());
        GlDrawer::DrawCircle({from.x, from.y}, ScaledRadius(), 0.0f);
    }
    // Smaller outlines are never cut, so there are no pieces to show.
    if (vertices.size() > 3) TestAndDrawConvexDecomposition();
}

void PolygonCollider::TestAndDrawConvexDecomposition() const {
    GlDrawer::SetColor({1.0f, 0.92f, 0.016f});
    for (const std::vector<Vec2>& piece : ConvexPartition(VerticesIn({}, false)))
        for (size_t i = 0; i < piece.size(); i++) DrawLine(piece[i], piece[(i + 1) % piece.size()]);
}

}  // namespace KeloPhysics::Scene
