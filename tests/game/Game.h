#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <string>
#include <vector>

#include "engine/math/Vector2.h"
#include "engine/platform/Driver.h"
#include "foundation/GameStateManager.h"

class GameUI;

// Runs the whole game without a window. Here the game isn't started yet, so a test can first prepare the
// player's folder, the screen or the phone's services, and then call Boot.
class GameNotStarted : public testing::Test {
  protected:
    using Vector2 = engine::Vector2;
    enum class Outcome { Undecided, Passed, Failed };

    static void Boot();  // Runs the boot scene until the first level or the main menu is shown.
    // A returning player starts in the main menu instead of the first level.
    static void WriteProfileOfReturningPlayer();
    static GameState State() { return GameStateManager::GetState(); }

    // These open a level in BUILD and close all windows that would be in the way. Levels of the campaign are
    // played in the campaign's mode, all others in the sandbox's. `name` is that of the file, such as "1-01".
    static void OpenLevel(const std::string& name);            // without the bridge that the file contains
    static void OpenLevelWithBridge(const std::string& name);  // with the bridge that the file contains
    // JSON as in content/levels; its bridge is loaded too
    static void OpenLevelText(const std::string& text);
    static void GoTo(GameState state);  // waits until the camera is at rest

    static void StartRun();  // waits until the physics has done its first step
    // Runs until the level is passed or failed. The window that tells the player opens two seconds later.
    static Outcome FinishRun(double seconds = 60.0);
    static void StopRun();                            // Returns to the state from which the run was started.
    static Outcome TryBridge(double seconds = 60.0);  // StartRun and FinishRun
    // Runs frames until the condition is true. Returns false if that takes longer than `seconds` of game
    // time.
    static bool RunUntil(const std::function<bool()>& condition, double seconds = 10.0);

    // Mouse input. Points are in the level's coordinates (metres); OnScreen turns them into pixels.
    static Vector2 OnScreen(Vector2 point);
    static void PointAt(Vector2 point);
    static void ClickAt(Vector2 point, int button = 0);
    static void Drag(Vector2 from, Vector2 to, int button = 0);

    static GameUI& Ui();
    static bool CanClick(std::string_view path) {
        return engine::Driver::GetClickFailureReason(path).empty();
    }
    static bool Shows(const std::string& text);  // whether a label shows exactly this text

    // Returns the ids of the sounds played since the last call.
    static std::vector<std::string> TakeSounds();
    // Clears the log and returns how many lines contained the text. Any other error in it fails the test.
    static int TakeLogged(std::string_view text);
    static void SaveScreenshot(const std::string& file);
};

// The game of a new player, who stands in the first level.
class Game : public GameNotStarted {
  protected:
    void SetUp() override { Boot(); }
};
