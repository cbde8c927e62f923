#pragma once

#include <cstdint>
#include <deque>
#include <map>
#include <string>

#include "engine/core/Random.h"
#include "tests/monkey/UiQuery.h"

// Plays at random, but prefers things to empty places, and what it has touched least. It remembers where each
// touch has led, and sets out for places that it hardly knows. Every now and then it goes home to the main
// menu, and there must always be a way. ActionPlayer does what it decides.
class Monkey {
  public:
    // A monkey with fingers has no mouse and no wheel. Its only key is Escape, which is a phone's Back.
    Monkey(uint32_t seed, bool hasFingers) : m_HasFingers(hasFingers), m_Random(seed) {}
    // The file in which monkeys pass on what they know. SaveMemory adds what this one has learnt.
    void LoadMemory(const std::string& file);
    void SaveMemory(const std::string& file) const;

    std::string NextAct();  // a line for ActionPlayer::Do
    void GoHome() { m_IsGoingHome = true; }
    bool IsGoingHome() const { return m_IsGoingHome; }
    static bool IsAtHome();
    bool IsLost() const { return m_StepsHome > MaxStepsHome; }  // has found no way to the main menu

    // How many acts it did in each place.
    const std::map<std::string, int>& Places() const { return m_Places; }
    const std::map<std::string, int>& Touched() const { return m_Touched; }  // how often, by "place|widget"

  private:
    using Vector2 = engine::Vector2;
    static constexpr int ActsBetweenHomes = 300;
    static constexpr int MaxStepsHome = 100;

    std::string ChooseAct();
    std::string WithFingers(const std::string& act);
    void HaveAccident();
    void RecordLink();
    void ChooseRoute();
    std::string FollowRoute();
    std::string StepHome();
    std::string AnswerExitQuestion();
    std::string TouchWidget();
    std::string TouchLevel();
    std::string PressRandomKey();
    std::string Write();
    std::string Resize();
    std::string ActOn(Vector2 point);
    std::string RunSolvedLevel();
    std::string Furnish();
    std::string Draw();
    std::string SelectBridge();
    std::string ClickOn(const char* widget);

    const UiQuery::Widget* ChooseWidget(std::vector<UiQuery::Widget>& widgets, Vector2& point);
    size_t Choose(const std::vector<float>& weights);
    static std::vector<Vector2> Find(const std::string& thing);
    Vector2 AnyPoint();
    Vector2 PointOfLevel();
    std::string WithPoint(const std::string& verb, Vector2 point);
    bool Chance(size_t percent) { return m_Random.Below(100) < percent; }

    bool m_HasFingers = false;
    std::deque<std::string> m_Gesture;  // the acts that are left of a gesture
    engine::Random m_Random;
    std::deque<std::string> m_Plan;  // acts that come next, in this order
    std::map<std::string, int> m_Places, m_Touched;
    float PreferRare(const std::string& name, int times) const;

    // How often earlier monkeys were in a place, or touched a "place|widget".
    std::map<std::string, int> m_Known;
    // For each place, what was touched there and to which place that led. A thing is a widget, or a type of
    // the level's items.
    std::map<std::string, std::map<std::string, std::string>> m_Links;
    std::deque<std::string> m_Route;  // the things to touch on the way, one in each place
    std::string m_Place, m_TouchedIn, m_TouchedThing;
    bool m_WasInRun = false;
    bool m_IsGoingHome = false;
    int m_StepsHome = 0;
};
