#pragma once

#include <limits>

#include "foundation/Mathf.h"

namespace Common::Math {

// An interval of numbers.
struct Range {
    float min = 0.0f;
    float max = 0.0f;

    // An empty range to start from: the first call of Encapsulate sets both limits.
    static const Range invalid;

    constexpr float size() const { return max - min; }
    constexpr bool isValid() const { return min <= max; }
    constexpr void Encapsulate(float val) {
        if (val < min) min = val;
        if (max < val) max = val;
    }
    // Maps min to 0 and max to 1. An empty range gives 0.5 for its own value.
    constexpr float MapFrom(float value) const {
        return (value - min + Zv::Mathf::MinDenominator) / (max - min + 2.0f * Zv::Mathf::MinDenominator);
    }
};

inline constexpr Range Range::invalid{std::numeric_limits<float>::infinity(),
                                      -std::numeric_limits<float>::infinity()};

}  // namespace Common::Math
