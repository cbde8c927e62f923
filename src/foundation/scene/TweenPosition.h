#pragma once

#include "engine/core/Tasks.h"
#include "engine/math/Vector2.h"
#include "engine/scene/Component.h"

namespace engine {
class Element;
}

// Moves a widget between its original position and m_MoveToPos, in real time, so also while the game is
// paused.
class TweenPosition : public engine::Component {
    FIELDS(TweenPosition)
    void Created() override;
    void Enabled() override;

    // Play starts at the original position, PlayReverse at m_MoveToPos, wherever the widget is now.
    void Play();
    void PlayReverse();
    void Stop();
    void Reset();  // back to the original position; doesn't stop a running animation
    void SetOriginalPosition(engine::Vector2 position) { m_OriginalPos = position; }

    engine::Vector2 m_MoveToPos;
    float m_Delay = 0.0f;  // in seconds
    float m_Time = 1.0f;   // in seconds
    engine::Easing m_EaseType = engine::Easing::Linear;
    engine::Loop m_LoopType = engine::Loop::Once;
    bool m_PlayOnEnable = false;

  private:
    void Move(engine::Vector2 from, engine::Vector2 to);

    engine::Ref<engine::Element> m_Element;
    engine::Vector2 m_OriginalPos;
};
