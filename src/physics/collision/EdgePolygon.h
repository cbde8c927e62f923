#pragma once

#include "physics/math/shapes/PolygonView.h"

namespace Kelo::Physics {

class EdgeHandle;

// An edge of the bridge as a polygon, to test whether something overlaps the edge. `wTe` becomes the pose of
// the polygon in the world. This also works for edges that don't collide.
Kelo::Collide::SegmentPolygon CreatePolygon_FromEdge(EdgeHandle& edge, Kelo::Math::Transform2& wTe);

}  // namespace Kelo::Physics
