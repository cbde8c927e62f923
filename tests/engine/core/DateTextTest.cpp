#include "engine/core/DateText.h"

#include <gtest/gtest.h>

#include "engine/core/Guid.h"

TEST(DateText, FollowsItsPattern) {
    // 18 December 2026. The minutes added below are 3:05 and 12:00.
    const int64_t midnight = engine::TicksAt1970 + 1797552000 * engine::TicksPerSecond;
    const int64_t minute = 60 * engine::TicksPerSecond;
    EXPECT_EQ(engine::DateText(midnight + 185 * minute, "MMM d yyyy, h:mm tt "), "Dec 18 2026, 3:05 AM ");
    EXPECT_EQ(engine::DateText(midnight + 720 * minute, "MM/dd hh tt"), "12/18 12 PM");
    EXPECT_EQ(engine::DateText(midnight - minute, "d HH:mm:ss"), "17 23:59:00");
    // Each letter is replaced by the name of a month, so the first one is January and "last" is December.
    EXPECT_EQ(engine::DateText(midnight, "MMM yy MMMM", "a b c d e f g h i j k last"), "last 26 last");
    EXPECT_EQ(engine::DateText(0, "MMM d, yyyy @ hh:mm tt"), "Jan 1, 0001 @ 12:00 AM");
}

TEST(Guid, IsNewEachTime) {
    const std::string guid = engine::NewGuid();
    EXPECT_EQ(guid.size(), 36u);
    EXPECT_EQ(guid.find_first_not_of("0123456789abcdef-"), std::string::npos);
    EXPECT_NE(guid, engine::NewGuid());
}
