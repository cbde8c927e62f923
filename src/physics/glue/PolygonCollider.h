#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/scene/Component.h"
#include "physics/math/Layer.h"
#include "physics/math/shapes/PolygonShape.h"

namespace KeloPhysics::Scene {

// The outline of something solid. Its corners are listed in `outline`, or are the positions of the child
// objects. A rigid body or a trigger makes convex polygons from the outline.
class PolygonCollider : public engine::Component {
    FIELDS(PolygonCollider)
    // In the frame of the object. The corners from child objects come after these.
    std::vector<engine::Vector2> outline;
    float radius = 0.0f;  // the outline is that much larger on every side, and rounded
    std::shared_ptr<const SurfaceMaterial> physicsMaterial;
    Layer layer = Layer::CollideEverything;

    // Cuts the outline into convex pieces, in the frame of `shapeOrigin`. Returns none if that isn't
    // possible. With flipSourceVertexX, the corners are first mirrored at the world's vertical axis.
    std::vector<PolygonShape> CreateConvexPolygons(const Transform2& shapeOrigin,
                                                   bool flipSourceVertexX) const;
    // Makes one polygon of all corners. A single corner gives a disc, two give a rounded line.
    PolygonShape CreatePolygon(const Transform2& shapeOrigin, bool flipSourceVertexX) const;

    // Passes the convex pieces of all colliders on `object` and below it to `add`, and deletes the colliders
    // with the objects that marked their corners.
    static void ConvertToShapes(engine::SceneObject& object, const Transform2& shapeOrigin,
                                const std::function<void(const PolygonCollider&, PolygonShape)>& add);

    // For level designers: DrawGizmos shows the rounded outline, with sides in red that run
    // counter-clockwise, and TestAndDrawConvexDecomposition the pieces into which the outline is cut.
    void DrawGizmos() const;
    void TestAndDrawConvexDecomposition() const;

  private:
    std::vector<Vec2> VerticesIn(const Transform2& shapeOrigin, bool flipSourceVertexX) const;
    PolygonShape MakeShape(std::vector<Vec2> vertices) const;
    float ScaledRadius() const;
};

}  // namespace KeloPhysics::Scene
