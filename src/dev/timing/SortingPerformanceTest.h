#pragma once

#include <array>
#include <span>

#include "engine/core/Dice.h"
#include "engine/scene/Component.h"

// Work for a profiler to compare: every frame sorts the same numbers by hand and with the library.
class SortingPerformanceTest : public engine::Component {
    FIELDS(SortingPerformanceTest)
    void Update() override;
    static void BubbleSort(std::span<int> a);

  private:
    engine::Dice m_Dice;
    std::array<int, 1000> m_ByHand{}, m_ByLibrary{};  // kept, so that the work can't be optimised away
};
