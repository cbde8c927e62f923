#include "view/audio/Music.h"

#include <utility>

#include "engine/core/Log.h"
#include "engine/scene/Scene.h"
#include "engine/sound/Playlist.h"
#include "view/audio/PlaylistController.h"

void Music::Init() {
    m_Controller = engine::Scene::Find<PlaylistController>();
    if (!m_Controller) engine::LogWarning("The scene has no PlaylistController, so no music will play");
}

void Music::Start() {
    if (!m_Controller || !engine::Playlist::Start("soundtrack")) return;
    engine::Playlist::SetShuffled(true);
    engine::Playlist::FadeTo(m_Controller->m_Volume);
    m_PlayListVolumeAtPauseTime = m_Controller->m_Volume;
}

void Music::Pause(float fadeTime) {
    if (!m_Controller) return;
    // While a fade-in is still going on, the current volume is too low to be restored later.
    if (std::exchange(m_PlayListFadeInComplete, false))
        m_PlayListVolumeAtPauseTime = engine::Playlist::Volume();
    engine::Playlist::FadeTo(0.0f, fadeTime, engine::Playlist::Pause);
}

void Music::UnPause() {
    constexpr float FadeInSeconds = 4.0f;
    if (!m_Controller) return;
    engine::Playlist::Resume();
    engine::Playlist::FadeTo(m_PlayListVolumeAtPauseTime, FadeInSeconds,
                             [] { m_PlayListFadeInComplete = true; });
}
