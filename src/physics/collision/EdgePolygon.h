#pragma once

#include "physics/math/shapes/PolygonView.h"

namespace Kelo::Physics {

class EdgeHandle;

// A member of the bridge for overlap tests, and where it stands. One that doesn't collide has a polygon, too.
Kelo::Collide::SegmentPolygon CreatePolygon_FromEdge(EdgeHandle& edge, Kelo::Math::Transform2& wTe);

}  // namespace Kelo::Physics
