#include "view/InterfaceAudio.h"

#include "engine/Sound.h"

void InterfaceAudio::Play(std::string_view id) {
    m_Played.emplace_back(id);
    engine::Sound::Play(id);
}
