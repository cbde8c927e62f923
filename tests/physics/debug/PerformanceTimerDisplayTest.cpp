/*
 * Checks the table that Gather makes from a buffer of timer starts and ends. A timer that runs
 * inside another becomes an indented row below it. The rows are kept in a static tree from call to
 * call, so averages depend on the calls before, until Clear removes them.
 */
#include "physics/debug/PerformanceTimerDisplay.h"

#include <gtest/gtest.h>

#include "engine/core/Log.h"

namespace {

using KeloPhysics::Utils::Timer;
using Table = KeloPhysics::Utils::PerformanceTimerDisplay;
using enum KeloPhysics::Utils::TimerId;

// 10 ticks are a microsecond. The first three measurements only warm up and don't count.
TEST(PerformanceTimerDisplay, AveragesFromTheFourthGatherOn) {
    // WorldStep runs for 1000 ticks, which is 100 μs, and Collide for 300 - 100 = 200 ticks inside
    // it, which is 20 μs or 20 percent.
    const Timer::Buffer infos{
        {{WorldStep, true, 0}, {Collide, true, 100}, {Collide, false, 300}, {WorldStep, false, 1000}}};
    const std::string head =
        "-- Timers in fixed update with 20 ms step -- \r\n            AVG    #calls      MAX     RLT \r\n";
    for (int i = 0; i < 3; i++)
        EXPECT_EQ(Table::Gather(infos, 4, true, true, true, 0.02f),
                  head +
                      "WorldStep      0 μs (1)           0     100\r\n"
                      "  Collide      0 μs (1)           0      20\r\n");
    EXPECT_EQ(Table::Gather(infos, 4, true, true, true, 0.02f),
              head +
                  "WorldStep    100 μs (1)         100     100\r\n"
                  "  Collide     20 μs (1)          20      20\r\n");

    const auto& row = *Table::persistentRoot->children[0];
    Table::ResetMax();
    EXPECT_EQ(row.maxTicks, 0u);
    EXPECT_EQ(row.avgTicks, 1000u);
    // These gathers have no entries. The number of samples stops at 100, and by then nothing is
    // left of the old average.
    for (int i = 0; i < 100; i++) Table::Gather(infos, 0, true, true, true);
    EXPECT_EQ(row.numSamples, 100u);
    EXPECT_EQ(row.avgTicks, 0u);
}

// An end without a start, a timer that runs twice, a clock that passes its highest number, and a full buffer.
TEST(PerformanceTimerDisplay, CopesWithRepeatedUnmatchedAndTooManyEntries) {
    // From 0xFFFFFFF0 to the wrap are 16 ticks, so the first run takes 16 + 12,324 = 12,340. With
    // the 10 of the second that is 12,350 ticks, or 1,235 μs.
    const Timer::Buffer infos{{{Solve, false, 0},
                               {VectorSystem, true, 0xFFFFFFF0},
                               {VectorSystem, false, 12'324},
                               {VectorSystem, true, 0},
                               {VectorSystem, false, 10}}};
    EXPECT_TRUE(Table::Gather(infos, 5, false, true, true)
                    .ends_with("RLT \r\nVectorSystem      0 μs (2)      1,235\r\n"));
    Table::Clear();
    Table::Gather(infos, 5, false, false, false);
    EXPECT_EQ(Table::persistentRoot->children.size(), 2u);

    // Both calls return the notice, but it is logged just once.
    for (int i = 0; i < 2; i++)
        EXPECT_EQ(Table::Gather(infos, 7, true, true, true), "--- Timers buffer overflown ---");
    EXPECT_EQ(engine::TakeLog().size(), 1u);
}

}  // namespace
