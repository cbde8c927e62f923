#pragma once

#include <span>
#include <vector>

#include "engine/math/Vector2.h"
#include "engine/math/Vector3.h"

// Smooth lines from a few corners, for the functions of MeshMaker.h.
namespace engine {

struct Rounding {
    // Distance from each corner at which its curve begins; the last value applies to all further corners.
    std::vector<float> reaches;
    int sides = 24;  // number of straight pieces that a full circle would have
    bool isClosed = false;
};
// A curve takes at most half of each side. So with large values in `reaches`, the whole path becomes one
// curve.
std::vector<Vector3> Rounded(std::span<const Vector3> path, const Rounding& settings);

// Returns the outline of a strip along a path, seen along z.
std::vector<Vector2> BandAlong(std::span<const Vector3> path, float width);

}  // namespace engine
