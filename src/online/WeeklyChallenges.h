#pragma once

#include <string>

// The levels of the week. None are fetched yet.
class WeeklyChallenges {
  public:
    static bool IsAWeeklyChallenge(const std::string& /*itemId*/) { return false; }
};
