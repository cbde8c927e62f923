#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "engine/sound/Sound.h"

// An object of the landscape that makes a sound during a run, such as a mill, a lava fall or a deer.
class AudioEmitter : public engine::Component {
    FIELDS(AudioEmitter)
    std::string m_AudioGroup = "[None]";
    float m_Volume = 1.0f;
    engine::Voice m_ActingVariation;

    void Created() override;
    void Destroyed() override;

    void Play();
    void Stop();
    bool IsPlaying() const { return m_ActingVariation.IsPlaying(); }
};
