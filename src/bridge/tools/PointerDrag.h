#pragma once

#include "engine/math/Vector3.h"

// Decides when a dragged part of the bridge, such as a joint or a slider, starts to move, and where it should
// be. A tap never moves anything, even if the finger is unsteady. After a longer press, small movements count
// as well, because a square of the grid is smaller than a fingertip.
class PointerDrag {
  public:
    // `maxClickSeconds` is how many seconds a press with the mouse can last and still be a click.
    explicit PointerDrag(float maxClickSeconds = MaxTapSeconds) : m_MaxClickSeconds(maxClickSeconds) {}

    void Start(engine::Vector3 position);  // starts to drag something at `position`, in world space
    bool HasMoved();                       // true once the pointer has moved far enough, until the next Start
    engine::Vector3 Target() const;        // where the dragged thing should be now, in world space

    // Whether a drag has to end, because a window has opened that takes the keyboard.
    static bool MustEnd();

  private:
    static constexpr float MaxTapSeconds = 0.3f;

    float m_MaxClickSeconds;
    engine::Vector2 m_Start, m_Offset;  // pixels
    float m_EndOfTap = 0.0f;            // on the clock Time::RealNow
    bool m_HasMoved = false;
};

// From the pointer to a position in world space, in pixels.
engine::Vector2 OffsetFromPointer(engine::Vector3 position, engine::Vector2 pointer);
