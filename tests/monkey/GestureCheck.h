#pragma once

#include <initializer_list>
#include <string>

#include "engine/math/Vector2.h"
#include "engine/scene/SceneObject.h"

namespace engine {
class Button;
}

// Asks after each gesture of a finger whether the game has done what the hand meant, and no more.
class GestureCheck {
  public:
    // Around each act of Hands. A gesture may take many: it lasts while a finger lies on the screen.
    void Begin(const std::string& act, bool isOneDown);
    std::string End(bool isOneDown);  // what went wrong, or nothing

  private:
    using Vector2 = engine::Vector2;

    void CountClicks();
    bool MustClick(Vector2 place);
    static bool MayZoom(std::initializer_list<Vector2> places);
    bool HasZoomed() const;

    std::string m_Verb;
    engine::Ref<engine::SceneObject> m_Counter;  // of clicks, on all buttons
    int m_NumClicks = 0;
    bool m_MustClick = false;
    engine::Ref<engine::Button> m_Button;
    std::string m_Place;
    float m_LastTouch = -1.0f;
    bool m_Draws = false;
    int m_NumEdges = 0;
    bool m_EditsNothing = false;
    size_t m_NumSteps = 0;
    bool m_MustZoom = false;
    bool m_ZoomsIn = false;
    float m_Size = 0.0f;
};
