/*
 * Passes the sounds of a run to the engine, either at a fixed position or attached to a scene
 * object, which then carries the sound along.
 */
#include "view/audio/SimAudio.h"

#include "view/audio/AudioMixerManager.h"

void SimAudio::Play(std::string_view id, engine::Vector3 position, bool useSimPitch) {
    // The run's pitch is read at the moment of this call.
    engine::Sound::PlayAt(id, position, 1.0f, useSimPitch ? AudioMixerManager::Pitch : 1.0f);
}

engine::Voice SimAudio::PlaySound3DFollowTransform(std::string_view id, engine::SceneObject& carrier) {
    return engine::Sound::PlayOn(id, carrier);
}

engine::Voice SimAudio::Loop(std::string_view id, engine::Vector3 position, float volume, float pitch) {
    return engine::Sound::PlayAt(id, position, volume, pitch);
}

void SimAudio::StopLoop(engine::Voice& voice, bool skipTail) {
    voice.FadeOut(skipTail ? 0.0f : DEFAULT_FADE_TIME_SECONDS);
}
