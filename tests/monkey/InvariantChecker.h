#pragma once

#include <set>
#include <string>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "foundation/GameState.h"
#include "foundation/ScopedState.h"

// Checks after each act of a monkey for what no player may ever see: errors, lost saves, windows that are
// gone but keep the keyboard, and more. Each finding is reported once, whatever the numbers in it.
class InvariantChecker {
  public:
    bool m_IsOnline = false;  // garbage from the service leads to warnings, which are then ignored
    bool m_HasReply = false;  // a reply has arrived during the act

    // Called after each act, with the seconds that its slowest frame took.
    void Check(const std::string& act, double slowestFrame);
    void CheckMainMenu();  // in the main menu, with nothing else open
    // At the end of a visit, which is the time that one monkey plays.
    void CheckSaves();
    void Report(const std::string& finding);

    std::vector<std::string> TakeFindings();

  private:
    void CheckLog();
    void CheckWindows(const std::string& act);
    void CheckGameState(const std::string& act);
    void CheckPositions();
    void CheckForLostSaves();

    std::vector<std::string> m_Findings;
    std::set<std::string> m_Known;
    std::vector<engine::Ref<engine::SceneObject>> m_Windows;
    std::vector<std::string> m_Saves;
    std::string m_Game;
    GameState m_State{};
    LevelScoped<bool> m_IsNewLevel{true};
    bool m_WasAsked = false;
    bool m_WasChanging = false;
    int m_NumActs = 0;
    int m_NumEmptyMenus = 0;
};
