/*
 * Keeps plain pointers, which emitters add when created and remove when destroyed, so that the
 * loops here don't reach a dead one.
 */
#include "view/audio/AudioEmitters.h"

#include <algorithm>

#include "view/audio/AudioEmitter.h"

void AudioEmitters::Add(AudioEmitter& emitter) {
    if (std::ranges::find(m_Emitters, &emitter) == m_Emitters.end()) m_Emitters.push_back(&emitter);
}

void AudioEmitters::Remove(AudioEmitter& emitter) {
    std::erase(m_Emitters, &emitter);
}

void AudioEmitters::PlayAll() {
    for (AudioEmitter* emitter : m_Emitters)
        if (!emitter->IsPlaying()) emitter->Play();
}

void AudioEmitters::StopAll() {
    for (AudioEmitter* emitter : m_Emitters) emitter->Stop();
}

void AudioEmitters::Clear() {
    // Has to come first, because StopAll finds the emitters through the list.
    StopAll();
    m_Emitters.clear();
}
