#pragma once

#include <array>
#include <span>

#include "engine/core/Random.h"
#include "engine/scene/Component.h"

// Work to compare in a profiler: every frame sorts the same numbers with a bubble sort and with the standard
// library.
class SortingPerformanceTest : public engine::Component {
    FIELDS(SortingPerformanceTest)
    void Update() override;
    static void BubbleSort(std::span<int> a);

  private:
    engine::Random m_Random;
    std::array<int, 1000> m_BubbleSorted{},
        m_LibrarySorted{};  // members, so that the compiler can't remove the work
};
