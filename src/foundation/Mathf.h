#pragma once

#include <cmath>

// Small numeric helpers for the physics' inner loops.
namespace Zv::Mathf {

inline constexpr float Epsilon = 1e-6f;
inline constexpr float Epsilon2 = 1e-12f;
// Added to a divisor so that it is never zero; too small to change any other quotient.
inline constexpr float MinDenominator = 0x1p-127f;

// Returns -1, 0 or 1. NaN comes before every number and equals itself, so that sorting always has a total
// order.
inline int Compare(float a, float b) {
    if (a < b) return -1;
    if (a > b) return 1;
    if (a == b) return 0;
    return static_cast<int>(std::isnan(b)) - static_cast<int>(std::isnan(a));
}

// Fast approximate roots. FastSqrt and FastInvSqrt are off by about 0.1%, VFastSqrtApprox by a few percent.
float VFastSqrtApprox(float z);
float FastSqrt(float z);
float FastInvSqrt(float z);

}  // namespace Zv::Mathf
