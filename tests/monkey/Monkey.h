#pragma once

#include <cstdint>
#include <deque>
#include <map>
#include <string>

#include "engine/core/Dice.h"
#include "tests/monkey/Eyes.h"

// Plays at random, but prefers what it sees to empty places, and what it has touched least. Every now and
// then it wants home, to the main menu, and there must always be a way.
class Monkey {
  public:
    explicit Monkey(uint32_t seed) : m_Dice(seed) {}

    std::string NextAct();  // for Hands
    void GoHome() { m_IsGoingHome = true; }
    bool IsGoingHome() const { return m_IsGoingHome; }
    static bool IsAtHome();
    bool IsLost() const { return m_StepsHome > MostStepsHome; }  // it found no way

    const std::map<std::string, int>& Places() const { return m_Places; }    // acts in each
    const std::map<std::string, int>& Touched() const { return m_Touched; }  // by "place|widget"

  private:
    using Vector2 = engine::Vector2;
    static constexpr int ActsBetweenHomes = 300;
    static constexpr int MostStepsHome = 100;

    std::string StepHome();
    std::string AnswerExitQuestion();
    std::string TouchWidget();
    std::string TouchLevel();
    std::string StrikeKey();
    std::string Write();
    std::string Resize();
    std::string ActOn(Vector2 point);
    std::string RunSolvedLevel();
    std::string SelectBridge();
    std::string ClickOn(const char* widget);

    const Eyes::Widget* ChooseWidget(std::vector<Eyes::Widget>& widgets, Vector2& point);
    Vector2 AnyPoint();
    Vector2 PointOfLevel();
    std::string Numbered(const std::string& verb, Vector2 point);
    bool Chance(size_t percent) { return m_Dice.Below(100) < percent; }

    engine::Dice m_Dice;
    std::deque<std::string> m_Plan;  // acts that follow each other
    std::map<std::string, int> m_Places, m_Touched;
    std::string m_Place;
    bool m_IsGoingHome = false;
    int m_StepsHome = 0;
};
