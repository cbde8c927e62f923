#pragma once

#include "engine/math/Vector3.h"

// Decides when a dragged part of the bridge, such as a joint or a slider, starts to move, and where it should
// be. A tap never moves anything, even if the finger is unsteady. After a longer press, small movements count
// as well, because a square of the grid is smaller than a fingertip.
class Grip {
  public:
    // `longestClick` is how many seconds a press with the mouse can last and still be a click.
    explicit Grip(float longestClick = LongestTap) : m_LongestClick(longestClick) {}

    void Take(engine::Vector3 place);  // starts to drag something at `place`, in world space
    bool Drags();                      // true once the pointer has moved far enough, until the next Take
    engine::Vector3 Target() const;    // where the dragged thing should be now, in world space

    // Whether a drag has to end, because a window has opened that takes the keyboard.
    static bool IsTaken();

  private:
    static constexpr float LongestTap = 0.3f;

    float m_LongestClick;
    engine::Vector2 m_Start, m_Offset;  // pixels
    float m_EndOfTap = 0.0f;            // on the clock Time::HandNow
    bool m_Drags = false;
};

// From the pointer to a place in world space, in pixels.
engine::Vector2 OffsetFromPointer(engine::Vector3 place, engine::Vector2 pointer);
