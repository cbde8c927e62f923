#pragma once

#include <cmath>
#include <cstdint>

#ifdef __SSE2__
#include <emmintrin.h>
#elif defined(__aarch64__)
#include <arm_neon.h>
#endif

// Four numbers that are worked on at once. Operators, comparisons and ?: treat each lane as they would treat
// a float, to the last bit.
namespace Kelo::Math {

using Lanes = float __attribute__((vector_size(16)));
using LaneMask = int32_t __attribute__((vector_size(16)));

inline Lanes LoadLanes(const float* first) {
    using Unaligned = float __attribute__((vector_size(16), aligned(4), may_alias));
    return *reinterpret_cast<const Unaligned*>(first);
}

inline void StoreLanes(Lanes lanes, float* first) {
    using Unaligned = float __attribute__((vector_size(16), aligned(4), may_alias));
    *reinterpret_cast<Unaligned*>(first) = lanes;
}

inline Lanes Sqrt(Lanes lanes) {
#ifdef __SSE2__
    return _mm_sqrt_ps(lanes);
#elif defined(__aarch64__)
    return vsqrtq_f32(lanes);
#else
    for (int i = 0; i < 4; i++) lanes[i] = std::sqrt(lanes[i]);
    return lanes;
#endif
}

inline bool IsAny(LaneMask mask) {
#ifdef __SSE2__
    return _mm_movemask_epi8(reinterpret_cast<__m128i>(mask)) != 0;
#else
    return (mask[0] | mask[1] | mask[2] | mask[3]) != 0;
#endif
}

// Two numbers for each of four records.
inline void StorePairs(Lanes x, Lanes y, float* a, float* b, float* c, float* d) {
    using Pair = double __attribute__((aligned(4), may_alias));
    using Pairs = double __attribute__((vector_size(16)));
    const Pairs ab = reinterpret_cast<Pairs>(__builtin_shufflevector(x, y, 0, 4, 1, 5));
    const Pairs cd = reinterpret_cast<Pairs>(__builtin_shufflevector(x, y, 2, 6, 3, 7));
    *reinterpret_cast<Pair*>(a) = ab[0];
    *reinterpret_cast<Pair*>(b) = ab[1];
    *reinterpret_cast<Pair*>(c) = cd[0];
    *reinterpret_cast<Pair*>(d) = cd[1];
}

// Four records of four numbers become four lanes, one for each number, and the other way round.
inline void Transpose(Lanes& a, Lanes& b, Lanes& c, Lanes& d) {
    const Lanes ab = __builtin_shufflevector(a, b, 0, 4, 1, 5),
                abHigh = __builtin_shufflevector(a, b, 2, 6, 3, 7);
    const Lanes cd = __builtin_shufflevector(c, d, 0, 4, 1, 5),
                cdHigh = __builtin_shufflevector(c, d, 2, 6, 3, 7);
    a = __builtin_shufflevector(ab, cd, 0, 1, 4, 5);
    b = __builtin_shufflevector(ab, cd, 2, 3, 6, 7);
    c = __builtin_shufflevector(abHigh, cdHigh, 0, 1, 4, 5);
    d = __builtin_shufflevector(abHigh, cdHigh, 2, 3, 6, 7);
}

}  // namespace Kelo::Math
