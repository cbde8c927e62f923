/*
 * Hands interface sound ids to the engine, without position or pitch.
 */
#include "view/audio/InterfaceAudio.h"

#include "engine/sound/Sound.h"

void InterfaceAudio::Play(std::string_view id) {
    engine::Sound::Play(id);
}
