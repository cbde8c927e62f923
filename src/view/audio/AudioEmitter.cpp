#include "view/audio/AudioEmitter.h"

#include <utility>

#include "engine/content/FieldValues.h"
#include "engine/scene/Transform.h"
#include "view/audio/AudioEmitters.h"

FIELDS_OF(AudioEmitter, m_AudioGroup, m_Volume)

void AudioEmitter::Created() {
    AudioEmitters::Add(*this);
}

void AudioEmitter::Destroyed() {
    m_ActingVariation.Stop();
    AudioEmitters::Remove(*this);
}

void AudioEmitter::Play() {
    Stop();  // otherwise the old loop would play forever, because nothing refers to its voice any more
    m_ActingVariation = engine::Sound::PlayAt(m_AudioGroup, GetTransform().Position(), m_Volume);
}

void AudioEmitter::Stop() {
    constexpr float FadeSeconds = 0.5f;
    std::exchange(m_ActingVariation, {}).FadeOut(FadeSeconds);
}
