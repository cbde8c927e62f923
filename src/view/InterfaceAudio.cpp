/*
 * Passes the id of an interface sound to the engine's player.
 */
#include "view/InterfaceAudio.h"

#include "engine/Sound.h"

void InterfaceAudio::Play(std::string_view id) {
    engine::Sound::Play(id);
}
