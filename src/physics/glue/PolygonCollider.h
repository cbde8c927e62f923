#pragma once

#include <memory>
#include <vector>

#include "engine/scene/Component.h"
#include "physics/math/Layer.h"
#include "physics/math/shapes/PolygonShape.h"

namespace KeloPhysics::Scene {

// An outline that is solid: a list of places, or those of its object's children. A rigid body or a trigger
// takes it over as convex polygons.
class PolygonCollider : public engine::Component {
    FIELDS(PolygonCollider)
    std::vector<engine::Vector2> outline;  // in the object's own space, before those of the children
    float radius = 0.0f;                   // rounds the outline, in the object's own measure
    std::shared_ptr<const SurfaceMaterial> physicsMaterial;
    Layer layer = Layer::CollideEverything;

    // In the frame of the origin. None when the outline cannot be cut into convex pieces. Flipping mirrors
    // the vertices about the world's vertical axis first.
    std::vector<PolygonShape> CreateConvexPolygons(const Transform2& shapeOrigin,
                                                   bool flipSourceVertexX) const;
    // Of all vertices at once: one makes a disc, two a rounded segment.
    PolygonShape CreatePolygon(const Transform2& shapeOrigin, bool flipSourceVertexX) const;

    // For whoever draws a level: queue the rounded outline, with the sides in red that turn the wrong way,
    // and the pieces that it is cut into.
    void DrawGizmos() const;
    void TestAndDrawConvexDecomposition() const;

  private:
    std::vector<Vec2> VerticesIn(const Transform2& shapeOrigin, bool flipSourceVertexX) const;
    PolygonShape MakeShape(std::vector<Vec2> vertices) const;
    float DrawnRadius() const;
};

}  // namespace KeloPhysics::Scene
