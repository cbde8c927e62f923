#pragma once

#include "dev/drawing/Gizmo.h"
#include "dev/geometry/PlacedSegment.h"

namespace KeloPhysics::Test::Visual {

// Draws a convex polygon and a segment, in red while they overlap and otherwise in green.
class PolygonSegmentOverlapTest : public Gizmo {
    FIELDS(PolygonSegmentOverlapTest)
    enum class Method { SeparatingAxes };

    Method method = Method::SeparatingAxes;
    engine::Ref<engine::SceneObject> polygon;  // its children are the corners, clockwise
    PlacedSegment::Ends segmentB;

    bool TestOverlap() const;
    void OnDrawGizmos() override;

  private:
    bool IsComplete() const;
};

}  // namespace KeloPhysics::Test::Visual
