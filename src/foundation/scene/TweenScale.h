#pragma once

#include "engine/core/Tasks.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

// Scales its object between its original size and m_ScaleTo, in real time, so also while the game is paused.
class TweenScale : public engine::Component {
    FIELDS(TweenScale)
    void Created() override;
    void Enabled() override;

    // Play and PlayReverse start from the current size.
    void Play();
    void PlayReverse();
    void Stop();
    void Reset();  // back to the original size; does nothing before Created()
    void SetOriginalScale(engine::Vector3 scale) { m_OriginalScale = scale; }

    engine::Vector3 m_ScaleTo{1.0f, 1.0f, 1.0f};
    float m_Delay = 0.0f;  // in seconds
    float m_Time = 1.0f;   // in seconds
    engine::Easing m_EaseType = engine::Easing::Linear;
    engine::Loop m_LoopType = engine::Loop::Once;
    bool m_PlayOnEnable = false;

  private:
    void Start(engine::Vector3 target);

    engine::Vector3 m_OriginalScale;
    bool m_Awake = false;
};
