#pragma once

#include <span>
#include <vector>

#include "physics/math/Vec2.h"

// Bayazit's decomposition: at each reflex corner the outline is cut towards the best corner in sight.
namespace Kelo::Physics::ConvexDecomposer {

using Vertices = std::vector<Math::Vec2>;

// Cuts an outline into convex pieces. The pieces run counter-clockwise and may have any number of corners.
// Together they fill the outline, unless that crosses itself.
std::vector<Vertices> ConvexPartition(Vertices vertices);

// Leaves out vertices that lie nearly on a line with their neighbours: the three span a parallelogram whose
// area is no larger than the tolerance.
Vertices CollinearSimplify(std::span<const Math::Vec2> vertices, float collinearityTolerance = 0.0f);

float GetSignedArea(std::span<const Math::Vec2> vertices);
bool IsCounterClockWise(std::span<const Math::Vec2> vertices);
void ForceCounterClockWise(Vertices& vertices);

}  // namespace Kelo::Physics::ConvexDecomposer
