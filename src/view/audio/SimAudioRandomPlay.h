#pragma once

#include <string>

#include "engine/scene/Component.h"

// Plays a sound at random intervals during a run, such as a balloon's burner.
class SimAudioRandomPlay : public engine::Component {
    FIELDS(SimAudioRandomPlay)
    std::string m_AudioGroup = "[None]";
    float m_MinReplaySeconds = 0.0f, m_MaxReplaySeconds = 0.0f;
    float m_CountdownTimer = 0.0f;

    void Started() override { StartCountdown(); }
    void Update() override;

  private:
    void StartCountdown();
};
