#pragma once

#include <cstdint>

#include "physics/math/Aabb.h"
#include "physics/math/Transform2.h"

namespace KeloPhysics {

using Kelo::Math::Rotation2;
using Kelo::Math::Transform2;
using Kelo::Math::Vec2;

struct SurfaceMaterial;

// The collision geometry of one object, in the object's own frame. Its owner (a node, an edge, a body or a
// trigger box) keeps it alive; everything else points at it.
struct Shape {
    enum class Type : int8_t {
        Invalid = -1,
        Circle = 0,
        Segment = 1,
        Polygon = 2,
        NumCollisionValues = 3,  // the kinds that collide; a trigger box only overlaps
        AabbShape = 4,
    };

    Type type = Type::Invalid;
    float radius = 0.5f;  // rounds the shape: its surface lies this far outside its points
    float friction = 0.4f;
    float bounciness = 0.0f;          // without effect, because contacts never bounce
    float tmpSurfaceVelocity = 0.0f;  // metres per second at which the surface runs, as a conveyor belt does

    virtual ~Shape() = default;

    // The bounding box of the shape where it stands, larger by the padding on every side. A plain branch on
    // the type is faster here than a virtual function, and every step calls this for every shape.
    Aabb GetAabb(const Transform2& t2, float padding) const;
    // Without a material, the shape gets the default surface.
    void SetPhysicsProperties(const SurfaceMaterial* physicsMaterial);

  protected:
    explicit Shape(Type type) : type(type) {}
    Shape(const Shape&) = default;
    Shape& operator=(const Shape&) = default;
};

}  // namespace KeloPhysics
