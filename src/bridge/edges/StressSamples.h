#pragma once

#include <cstddef>
#include <vector>

#include "foundation/Lives.h"

// How hard the bridge has worked lately, and at its worst.
class StressSamples {
  public:
    static constexpr size_t MAX_SAMPLES_IN_QUEUE = 5;
    static inline OfRun<std::vector<float>> m_StressSamples{};
    static inline OfRun<float> m_MaxStressNormalized{0.0f};

    static void Reset();
    static void FixedUpdateManual();
    static float ComputeAverage();
};
