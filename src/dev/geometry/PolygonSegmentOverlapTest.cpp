/*
 * Builds a polygon and a segment from scene objects each time, tests them for overlap and picks
 * the color from the result. IsComplete guards both the test and the drawing, which read the
 * optional segments without checking them again.
 */
#include "dev/geometry/PolygonSegmentOverlapTest.h"

#include "engine/content/FieldValues.h"
#include "engine/scene/SceneObject.h"
#include "physics/math/Transform3.h"
#include "physics/math/shapes/PolygonIntersection.h"

namespace KeloPhysics::Test::Visual {

FIELDS_OF(PolygonSegmentOverlapTest, method, polygon, segmentB)

bool PolygonSegmentOverlapTest::IsComplete() const {
    // Fewer than three corners enclose no area, and PolygonShape sets the upper limit.
    const size_t corners = polygon ? polygon->Children().size() : 0;
    return corners > 2 && corners <= PolygonShape::MaxNumVertices && PlacedSegment::Of(segmentB);
}

bool PolygonSegmentOverlapTest::TestOverlap() const {
    if (!IsComplete() || method != Method::SeparatingAxes) return false;
    const Transform2 pose = Kelo::Math::Transform3::Of(polygon->transform).ToTransform2();
    PolygonShape shape;
    // Overlap gets the pose separately, so the corners must be relative to it; with world
    // positions the pose would count twice.
    for (const engine::SceneObject* corner : polygon->Children())
        shape.verts.push_back(pose.InvMul(Vec2(corner->transform.Position())));
    shape.CacheLengths();
    const PlacedSegment segment = *PlacedSegment::Of(segmentB);
    // The segment is given by its length, and its place by the pose at its middle.
    return Kelo::Collide::PolygonIntersection::Overlap(
        shape, pose, Kelo::Collide::SegmentPolygon(segment.Length(), 0.0f), segment.Pose());
}

void PolygonSegmentOverlapTest::OnDrawGizmos() {
    if (!IsComplete()) return;
    const engine::Color color = TestOverlap() ? Viewers::Colors::Red : Viewers::Colors::Green;
    const auto& corners = polygon->Children();
    for (size_t i = 0; i < corners.size(); i++)
        PlacedSegment::Between(corners[i], corners[(i + 1) % corners.size()])->Draw(color);
    PlacedSegment::Of(segmentB)->Draw(color);
}

}  // namespace KeloPhysics::Test::Visual
