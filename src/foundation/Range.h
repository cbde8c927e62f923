#pragma once

#include <limits>

#include "foundation/Mathf.h"

namespace Common::Math {

struct Range {
    float min = 0.0f;
    float max = 0.0f;

    // The start of a range that grows by what it encapsulates.
    static const Range invalid;

    constexpr float size() const { return max - min; }
    constexpr bool isValid() const { return min <= max; }
    constexpr void Encapsulate(float val) {
        if (val < min) min = val;
        if (max < val) max = val;
    }
    // Where the value lies between the limits, from 0 to 1; an empty range gives a half.
    constexpr float MapFrom(float value) const {
        return (value - min + Zv::Mathf::MinDenominator) / (max - min + 2.0f * Zv::Mathf::MinDenominator);
    }
};

inline constexpr Range Range::invalid{std::numeric_limits<float>::infinity(),
                                      -std::numeric_limits<float>::infinity()};

}  // namespace Common::Math
