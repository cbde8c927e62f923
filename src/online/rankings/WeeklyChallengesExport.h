#pragma once

// For developers who prepare a weekly challenge: writes the loaded level and its picture to files, as they
// are published.
class WeeklyChallengesExport {
  public:
    static constexpr const char* SAVE_DIRECTORY = "WeeklyChallenges";
    static constexpr const char* SAVE_EXTENSION = ".zip";

    static void Export(int week);
};
