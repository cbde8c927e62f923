/*
 * Puts a world box around a shape and gives the shape its friction and bounciness. GetAabb
 * branches on the type tag and casts to the matching class, so the tag has to agree with the real
 * object. For segments and polygons, BoxAround bounds the bare points, and GetAabb then adds
 * radius and padding.
 */
#include "physics/math/shapes/Shape.h"

#include <limits>

#include "physics/math/shapes/AabbShape.h"
#include "physics/math/shapes/PolygonShape.h"
#include "physics/math/shapes/Segment.h"
#include "physics/math/shapes/SurfaceMaterial.h"

namespace KeloPhysics {

namespace {

Aabb BoxAround(const Segment& segment, const Transform2& t2) {
    const Vec2 halfAxis = t2.right() * segment.halfLengthX;
    Aabb box(t2.position + halfAxis, 0.0f);
    box.Include(t2.position - halfAxis);
    return box;
}

// Turning the world's two axes into the frame of the shape is less work than turning every vertex.
Aabb BoxAround(const PolygonShape& polygon, const Transform2& t2) {
    // A dot product stays the same if both vectors are turned, so these axes give a vertex's world
    // x and y. With a turn of 90 degrees, axisX is (0, -1), and the vertex (0, 1) lands at x = -1.
    const Vec2 axisX = t2.rotation.InvMul(Vec2::right);
    const Vec2 axisY = t2.rotation.InvMul(Vec2::up);
    constexpr float infinity = std::numeric_limits<float>::infinity();
    Aabb box;
    box.min = {infinity, infinity};
    box.max = {-infinity, -infinity};
    for (Vec2 vertex : polygon.verts) box.Include({Dot(axisX, vertex), Dot(axisY, vertex)});
    box.min += t2.position;
    box.max += t2.position;
    return box;
}

}  // namespace

Aabb Shape::GetAabb(const Transform2& t2, float padding) const {
    Aabb box;
    switch (type) {
        case Type::Circle:
            return Aabb(t2.position, radius + padding);
        case Type::Segment:
            box = BoxAround(static_cast<const Segment&>(*this), t2);
            break;
        case Type::Polygon:
            box = BoxAround(static_cast<const PolygonShape&>(*this), t2);
            break;
        case Type::AabbShape:
            // This box is returned as stored: transform, radius and padding play no part.
            return static_cast<const AabbShape&>(*this).aabb;
        default:
            return box;
    }
    box.Expand(radius + padding);
    return box;
}

void Shape::SetPhysicsProperties(const SurfaceMaterial* physicsMaterial) {
    const SurfaceMaterial surface = physicsMaterial ? *physicsMaterial : SurfaceMaterial();
    friction = surface.friction;
    bounciness = surface.bounciness;
}

}  // namespace KeloPhysics
