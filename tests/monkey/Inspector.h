#pragma once

#include <set>
#include <string>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "foundation/GameState.h"

// Looks after each act for what no player may ever see. What it finds is told once, without its numbers.
class Inspector {
  public:
    bool m_IsOnline = false;  // garbage from the web is answered with warnings
    bool m_HasReply = false;  // the web has answered during the act

    // The act is the one just done, and its slowest frame took that long.
    void Look(const std::string& act, double slowestFrame);
    void LookAtHome();  // the main menu, with nothing else open
    // At the end of a visit.
    void LookAtSaves();
    void Report(const std::string& finding);

    std::vector<std::string> TakeFindings();

  private:
    void LookAtLog();
    void LookAtWindows(const std::string& act);
    void LookAtGame(const std::string& act);
    void LookAtPlaces();
    void LookForLostSaves();

    std::vector<std::string> m_Findings;
    std::set<std::string> m_Known;
    std::vector<engine::Ref<engine::SceneObject>> m_Windows;
    std::vector<std::string> m_Saves;
    std::string m_Game;
    GameState m_State{};
    bool m_WasAsked = false;
    bool m_WasChanging = false;
    int m_NumActs = 0;
    int m_NumEmptyMenus = 0;
};
