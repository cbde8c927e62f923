#include "engine/core/Assert.h"

#include <gtest/gtest.h>

// Without assertions, the condition of ASSERT must not even be evaluated.
TEST(Assert, StopsAtWhatDoesNotHoldOrDoesNotEvenAsk) {
    int timesAsked = 0;
    const auto isAsked = [&timesAsked] { return ++timesAsked > 0; };
    ASSERT(isAsked());
    EXPECT_EQ(timesAsked, engine::AreAssertionsOn ? 1 : 0);
    if constexpr (engine::AreAssertionsOn) {
        EXPECT_DEATH(ASSERT(timesAsked > 5), "AssertTest.cpp:[0-9]+: .*timesAsked > 5");
    }
}
