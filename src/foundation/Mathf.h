#pragma once

#include <cmath>

// Small numeric tools that the engine's inner loops share.
namespace Zv::Mathf {

inline constexpr float Epsilon = 1e-6f;
inline constexpr float Epsilon2 = 1e-12f;
// Added to a divisor so that it is never zero; too small to change any other quotient.
inline constexpr float MinDenominator = 0x1p-127f;

// -1, 0 or 1 in a total order: what is no number stands before every number and equals itself.
inline int Compare(float a, float b) {
    if (a < b) return -1;
    if (a > b) return 1;
    if (a == b) return 0;
    return static_cast<int>(std::isnan(b)) - static_cast<int>(std::isnan(a));
}

// Roots from the bit pattern, good to about a part in a thousand (the first one to a few in a hundred).
float VFastSqrtApprox(float z);
float FastSqrt(float z);
float FastInvSqrt(float z);

}  // namespace Zv::Mathf
