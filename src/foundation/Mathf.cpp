#include "foundation/Mathf.h"

#include <bit>
#include <cstdint>

namespace Zv::Mathf {
namespace {

// Halving the exponent by a shift gives a first guess of 1/sqrt(z), and one Newton step refines it. The
// constant restores the offset of the exponent and makes the error of the guess small.
float InverseSqrt(float z) {
    const float y = std::bit_cast<float>(0x5F375A86 - (std::bit_cast<int32_t>(z) >> 1));
    return (z * -0.5f * y * y + 1.5f) * y;
}

}  // namespace

// Halves the exponent in the bit pattern, without refining the result. The two shifted constants keep the
// offset of the exponent.
float VFastSqrtApprox(float z) {
    if (z == 0.0f) return 0.0f;
    return std::bit_cast<float>(((std::bit_cast<int32_t>(z) - (1 << 23)) >> 1) + (1 << 29));
}

float FastSqrt(float z) {
    return z * z < Epsilon2 ? 0.0f : InverseSqrt(z) * z;
}

float FastInvSqrt(float z) {
    return InverseSqrt(z + MinDenominator);
}

}  // namespace Zv::Mathf
