/*
 * Gives an edge's polygon and pose, from its collision shape if it has one, or else from its two
 * joints.
 */
#include "physics/collision/EdgePolygon.h"

#include "physics/bodies/EdgeHandle.h"
#include "physics/bodies/NodeHandle.h"

namespace Kelo::Physics {

using Kelo::Collide::SegmentPolygon;
using Kelo::Math::Rotation2;
using Kelo::Math::Vec2;

SegmentPolygon CreatePolygon_FromEdge(EdgeHandle& edge, Kelo::Math::Transform2& wTe) {
    if (edge.shapeHandleIndex.isValid()) {
        const ShapeHandle& handle = edge.shapeHandleIndex.Get();
        wTe = handle.t2;
        // The cast relies on an edge's shape being a Segment.
        return SegmentPolygon(static_cast<const KeloPhysics::Segment&>(*handle.shape));
    }
    const Vec2 start = edge.node0->pos();
    const Vec2 end = edge.node1->pos();
    const float length = Distance(start, end);
    wTe.position = (start + end) * 0.5f;
    // Joints at the same place give no direction, and dividing by their distance would give NaN.
    wTe.rotation = Rotation2(length < Zv::Mathf::Epsilon ? Vec2::right : (end - start) / length);
    return SegmentPolygon(length, 0.5f);
}

}  // namespace Kelo::Physics
