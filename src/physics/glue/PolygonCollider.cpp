#include "physics/glue/PolygonCollider.h"

#include <algorithm>

#include "engine/FieldValues.h"
#include "physics/math/ConvexDecomposer.h"
#include "physics/math/PolygonUtil.h"
#include "physics/math/SurfaceMaterial.h"

namespace KeloPhysics::Scene {

using Kelo::Geometry::PolygonUtil::SubdivideConvexShapeVertices_ForMultipleShapes;
using Kelo::Physics::ConvexDecomposer::ConvexPartition;

FIELDS_OF(PolygonCollider, radius, physicsMaterial, layer)

std::vector<Vec2> PolygonCollider::VerticesIn(const Transform2& shapeOrigin, bool flipSourceVertexX) const {
    std::vector<Vec2> vertices;
    for (const engine::SceneObject* vertex : Object().Children()) {
        Vec2 place(vertex->transform.Position());
        if (flipSourceVertexX) place.x = -place.x;
        vertices.push_back(shapeOrigin.InvMul(place));
    }
    return vertices;
}

PolygonShape PolygonCollider::MakeShape(std::vector<Vec2> vertices) const {
    const engine::Vector3 scale = GetTransform().Scale();
    PolygonShape shape;
    shape.SetFromPointCloud(std::move(vertices));
    shape.radius = radius * std::max({scale.x, scale.y, scale.z});
    return shape;
}

PolygonShape PolygonCollider::CreatePolygon(const Transform2& shapeOrigin, bool flipSourceVertexX) const {
    return MakeShape(VerticesIn(shapeOrigin, flipSourceVertexX));
}

std::vector<PolygonShape> PolygonCollider::CreateConvexPolygons(const Transform2& shapeOrigin,
                                                                bool flipSourceVertexX) const {
    std::vector<Vec2> outline = VerticesIn(shapeOrigin, flipSourceVertexX);
    std::vector<PolygonShape> shapes;
    if (outline.empty()) return shapes;
    if (outline.size() <= 3) {
        shapes.push_back(MakeShape(std::move(outline)));
        return shapes;
    }
    std::vector<std::vector<Vec2>> pieces = ConvexPartition(std::move(outline));
    SubdivideConvexShapeVertices_ForMultipleShapes(pieces, PolygonShape::MaxNumVertices);
    for (std::vector<Vec2>& piece : pieces) {
        // The pieces run counter-clockwise, shapes clockwise.
        std::reverse(piece.begin(), piece.end());
        shapes.push_back(MakeShape(std::move(piece)));
    }
    return shapes;
}

}  // namespace KeloPhysics::Scene
