#pragma once

// For who prepares a challenge: writes the level that is loaded, and its picture, as they are published.
class WeeklyChallengesExport {
  public:
    static constexpr const char* SAVE_DIRECTORY = "WeeklyChallenges";
    static constexpr const char* SAVE_EXTENSION = ".zip";

    static void Export(int week);
};
