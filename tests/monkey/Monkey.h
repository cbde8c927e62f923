#pragma once

#include <cstdint>
#include <deque>
#include <map>
#include <string>

#include "engine/core/Dice.h"
#include "tests/monkey/Eyes.h"

// Plays at random, but prefers what it sees to empty places, and what it has touched least. It remembers
// which touch led where, and sets out for places that it hardly knows. Every now and then it wants home, to
// the main menu, and there must always be a way.
class Monkey {
  public:
    // One with fingers has nothing else: no mouse, no wheel, and of the keys only Escape, the phone's Back.
    Monkey(uint32_t seed, bool hasFingers) : m_HasFingers(hasFingers), m_Dice(seed) {}
    // What monkeys before it knew, and what it knows now.
    void Learn(const std::string& file);
    void Teach(const std::string& file) const;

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

    std::string ChooseAct();
    std::string WithFingers(const std::string& act);
    void HaveAccident();
    void LearnWay();
    void SetOut();
    std::string FollowRoute();
    std::string StepHome();
    std::string AnswerExitQuestion();
    std::string TouchWidget();
    std::string TouchLevel();
    std::string StrikeKey();
    std::string Write();
    std::string Resize();
    std::string ActOn(Vector2 point);
    std::string RunSolvedLevel();
    std::string Furnish();
    std::string Draw();
    std::string SelectBridge();
    std::string ClickOn(const char* widget);

    const Eyes::Widget* ChooseWidget(std::vector<Eyes::Widget>& widgets, Vector2& point);
    size_t Choose(const std::vector<float>& weights);
    static std::vector<Vector2> Find(const std::string& thing);
    Vector2 AnyPoint();
    Vector2 PointOfLevel();
    std::string Numbered(const std::string& verb, Vector2 point);
    bool Chance(size_t percent) { return m_Dice.Below(100) < percent; }

    bool m_HasFingers = false;
    std::deque<std::string> m_Gesture;  // what is left of one that has begun
    engine::Dice m_Dice;
    std::deque<std::string> m_Plan;  // acts that follow each other
    std::map<std::string, int> m_Places, m_Touched;
    float PreferRare(const std::string& name, int times) const;

    std::map<std::string, int> m_Known;  // how often others were in a place, or touched "place|widget"
    // What was touched in each place, and where that led. A thing is a widget, or a kind of the level's
    // items.
    std::map<std::string, std::map<std::string, std::string>> m_Ways;
    std::deque<std::string> m_Route;  // things to touch, one in each place
    std::string m_Place, m_TouchedIn, m_TouchedThing;
    bool m_WasInRun = false;
    bool m_IsGoingHome = false;
    int m_StepsHome = 0;
};
