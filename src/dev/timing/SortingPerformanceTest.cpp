/*
 * Draws new numbers every frame and copies them before either sort runs, so that both get the same
 * input.
 */
#include "dev/timing/SortingPerformanceTest.h"

#include <algorithm>

#include "engine/content/FieldValues.h"

FIELDS_OF(SortingPerformanceTest)

void SortingPerformanceTest::Update() {
    for (int& value : m_BubbleSorted) value = static_cast<int>(m_Random.Below(1000));
    m_LibrarySorted = m_BubbleSorted;
    BubbleSort(m_BubbleSorted);
    std::ranges::sort(m_LibrarySorted);
}

void SortingPerformanceTest::BubbleSort(std::span<int> a) {
    // Written as i + 1 because a.size() - 1 would wrap around for an empty span.
    for (size_t i = 0; i + 1 < a.size();) {
        if (a[i] <= a[i + 1]) {
            i++;
            continue;
        }
        std::swap(a[i], a[i + 1]);
        // The smaller value may have to go further left: in 2 3 1, the 1 is swapped twice.
        if (i > 0) i--;
    }
}
