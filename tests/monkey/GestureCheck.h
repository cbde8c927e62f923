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
    // Called before and after each act of the ActionPlayer. A gesture may consist of many acts: it lasts as
    // long as a finger is on the screen.
    void Begin(const std::string& act, bool isFingerDown);
    std::string End(bool isFingerDown);  // what went wrong, or an empty text

  private:
    using Vector2 = engine::Vector2;

    void CountClicks();
    bool MustClick(Vector2 point);
    static bool MayZoom(std::initializer_list<Vector2> points);
    bool HasZoomed() const;

    std::string m_Verb;                          // first word of the current act, such as "tap"
    engine::Ref<engine::SceneObject> m_Counter;  // owns the callbacks that count clicks on all buttons
    int m_NumClicks = 0;
    bool m_MustClick = false;  // the tap has to press m_Button, unless the game leaves m_Place
    engine::Ref<engine::Button> m_Button;
    std::string m_Place;  // see UiQuery::Place
    float m_LastTouch = -1.0f;
    // The gesture may draw one piece at most, and a tap none. Before it, the bridge had m_NumEdges.
    bool m_Draws = false;
    int m_NumEdges = 0;
    // The gesture is a tap in the level editor, which only selects. Before it, undo had m_NumSteps.
    bool m_EditsNothing = false;
    size_t m_NumSteps = 0;
    // The pinch has to change the camera's size, which was m_Size before.
    bool m_MustZoom = false;
    bool m_ZoomsIn = false;
    float m_Size = 0.0f;
};
