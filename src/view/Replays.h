#pragma once

#include <string>

#include "view/AsyncCapture.h"

// The folder and the quality of replays that the player shares.
class Replays {
  public:
    static constexpr const char* REPLAYS_DIRECTORY = "Replays";
    static constexpr int MAX_SECONDS_PER_REPLAY = 30;

    static inline AsyncCaptureQuality m_ReplayQuality = AsyncCaptureQuality::LOW;
    static inline std::string m_Path;
    static inline std::string m_PathForPublicDisplay;

    static void Init();
    static void CreateReplayMovieDirectory();
};
