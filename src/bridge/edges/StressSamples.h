#pragma once

#include <cstddef>
#include <vector>

#include "foundation/ScopedState.h"

// Records the highest stress in the bridge: in each of the last physics steps, and in the whole run until it
// is decided. 1 is the stress at which an edge breaks.
class StressSamples {
  public:
    static constexpr size_t MAX_SAMPLES_IN_QUEUE = 5;
    static inline RunScoped<std::vector<float>> m_StressSamples{};
    static inline RunScoped<float> m_MaxStressNormalized{0.0f};

    static void Reset();
    static void FixedUpdateManual();
    static float ComputeAverage();  // of the last steps, 0 to 1
};
