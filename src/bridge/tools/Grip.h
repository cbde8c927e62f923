#pragma once

#include "engine/math/Vector3.h"

// How the pointer holds something of the bridge that it drags. A tap, however unsteady, moves nothing; who
// holds on may mean a single square of the grid, which is smaller than a fingertip.
class Grip {
  public:
    // For so long a press with the mouse may take and still be a click.
    explicit Grip(float longestClick = LongestTap) : m_LongestClick(longestClick) {}

    void Take(engine::Vector3 place);  // of the thing
    bool Drags();                      // from when the pointer has left the spot where it took hold
    engine::Vector3 Target() const;    // where the thing would have to be by now

    static bool CanTakeHold();  // the pointer has just been pressed in the level
    // A window that opens takes it out of the hand.
    static bool IsTaken();

  private:
    static constexpr float LongestTap = 0.3f;

    float m_LongestClick;
    engine::Vector2 m_Start, m_Offset;  // pixels
    float m_EndOfTap = 0.0f;            // later it was none
    bool m_Drags = false;
};
