#pragma once

#include <cstdint>

// What the game is doing. GameStateManager hands each frame to the code of the current state.
enum class GameState : int32_t {
    INVALID = 0,
    VALIDATE_LEADERBOARD = 1,     // checks a submitted score, without a window
    LOADING_LEVEL_IMMEDIATE = 2,  // between two levels
    MAIN_MENU = 3,
    BUILD = 4,
    SANDBOX = 5,  // the level editor
    SIM = 6,      // the run, in which the bridge is tested
};

// Where the current level comes from. SANDBOX is a level that the player edits.
enum class GameMode : int32_t { CAMPAIGN = 0, SANDBOX = 1, WORKSHOP = 2 };
