#pragma once

#include <initializer_list>
#include <string>

#include "engine/math/Vector2.h"
#include "engine/scene/SceneObject.h"

namespace engine {
class Button;
}

// Checks after each gesture of a finger whether the game has done what was meant, and nothing else.
class GestureCheck {
  public:
    // Called before and after each act of Hands. A gesture may consist of many acts: it lasts as long as a
    // finger is on the screen.
    void Begin(const std::string& act, bool isOneDown);
    std::string End(bool isOneDown);  // what went wrong, or an empty text

  private:
    using Vector2 = engine::Vector2;

    void CountClicks();
    bool MustClick(Vector2 place);
    static bool MayZoom(std::initializer_list<Vector2> places);
    bool HasZoomed() const;

    std::string m_Verb;
    engine::Ref<engine::SceneObject> m_Counter;  // owns the callbacks that count clicks on all buttons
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
