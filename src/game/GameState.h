#pragma once

#include <cstdint>

enum class GameState : int32_t {
    INVALID = 0,
    VALIDATE_LEADERBOARD = 1,
    LOADING_LEVEL_IMMEDIATE = 2,
    MAIN_MENU = 3,
    BUILD = 4,
    SANDBOX = 5,
    SIM = 6,
};

// Where the current level came from.
enum class GameMode : int32_t { CAMPAIGN = 0, SANDBOX = 1, WORKSHOP = 2 };
