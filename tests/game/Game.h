#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <string>
#include <vector>

#include "engine/math/Vector2.h"
#include "engine/platform/Driver.h"
#include "game/GameStateManager.h"

class GameUI;

// The game as players get it, before it is started: for tests that first prepare the player's folder, the
// screen or the phone's services.
class GameNotStarted : public testing::Test {
  protected:
    using Vector2 = engine::Vector2;
    enum class Outcome { Undecided, Passed, Failed };

    static void Boot();  // through the boot scene, until the first level or the menu stands
    static void WriteProfileOfReturningPlayer();  // who begins in the main menu
    static GameState State() { return GameStateManager::GetState(); }

    // Each ends in BUILD, with no window in the way. A level of the campaign is played as such, any other in
    // the sandbox's game mode.
    static void OpenLevel(const std::string& name);  // "FirstBridge"; without the bridge in its file
    static void OpenLevelWithBridge(const std::string& name);  // with it
    static void OpenLevelText(const std::string& text);        // as in content/levels, with its bridge
    static void GoTo(GameState state);                         // until its camera is at rest

    static void StartRun();                           // until its first step is done
    static Outcome FinishRun(double seconds = 60.0);  // until the verdict; its window comes two seconds later
    static void StopRun();                            // back to where it was started from
    static Outcome TryBridge(double seconds = 60.0);  // the first two in one
    // Frame by frame. False when the condition hasn't come true in time.
    static bool RunUntil(const std::function<bool()>& condition, double seconds = 10.0);

    // With the mouse, at points of the level.
    static Vector2 OnScreen(Vector2 point);
    static void PointAt(Vector2 point);
    static void ClickAt(Vector2 point, int button = 0);
    static void Drag(Vector2 from, Vector2 to, int button = 0);

    static GameUI& Hub();
    static bool CanClick(std::string_view path) { return engine::Driver::WhyUnclickable(path).empty(); }
    static bool Shows(const std::string& text);  // as the whole of a label

    static std::vector<std::string> TakeSounds();
    static int TakeLogged(std::string_view text);  // how many lines held it; other errors still fail the test
    static void SavePicture(const std::string& file);
};

// A new player has just started the game, and stands in the first level.
class Game : public GameNotStarted {
  protected:
    void SetUp() override { Boot(); }
};
