#pragma once

#include <span>

#include "physics/math/Vec2.h"

namespace Kelo::Geometry {

enum class WindingDirection { Invalid, ClockWise, CounterClockWise };

// Degrees from a to b, above -180 and up to 180.
float GetSignedAngle(Math::Vec2 a, Math::Vec2 b);
// Which way round an outline runs. An outline that crosses itself is Invalid, which is also logged. Fewer
// than three points count as counter-clockwise.
WindingDirection GetWindingDirection(std::span<const Math::Vec2> verts);

}  // namespace Kelo::Geometry
