#pragma once

#include <span>
#include <vector>

#include "engine/math/Vector2.h"
#include "engine/math/Vector3.h"

// Smooth lines from a few corners, for the bodies of MeshMaker.
namespace engine {

struct Rounding {
    std::vector<float> reaches;  // where each corner's curve begins; the last one holds for the rest
    int sides = 24;              // that a whole turn would have
    bool isClosed = false;
};
// No curve takes more than half of a side, so long reaches make one flowing line.
std::vector<Vector3> Rounded(std::span<const Vector3> path, const Rounding& settings);

// The outline of a strip along a path, as seen along z.
std::vector<Vector2> BandAlong(std::span<const Vector3> path, float width);

}  // namespace engine
