#pragma once

#include "dev/drawing/Gizmo.h"
#include "dev/geometry/PlacedSegment.h"

namespace KeloPhysics::Test::Visual {

// A convex polygon and a segment: red while they overlap, else green.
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
