#include "view/audio/AudioMixerManager.h"

#include "engine/sound/Sound.h"

void AudioMixerManager::ChangeSimulationPitch(float setPitch, float duration) {
    engine::Sound::GlideBusPitch("Simulation", setPitch - Pitch, duration);
    engine::Sound::GlideBusPitch("Sim - HydraulicLoop", setPitch - Pitch, duration);
    engine::Sound::MuteBus("Sim - Vehicle", setPitch == 0.0f);
    Pitch = setPitch;
}
