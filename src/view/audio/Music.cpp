/*
 * Starts the soundtrack and fades it out and in around a pause. Pause and UnPause share the
 * remembered volume and a flag that tells whether the last fade-in has finished.
 */
#include "view/audio/Music.h"

#include <utility>

#include "engine/core/Log.h"
#include "engine/scene/Scene.h"
#include "engine/sound/Playlist.h"
#include "view/audio/PlaylistController.h"

void Music::Init() {
    if (!engine::Scene::Find<PlaylistController>())
        engine::LogWarning("The scene has no PlaylistController, so no music will play");
}

void Music::Start() {
    const auto* controller = engine::Scene::Find<PlaylistController>();
    if (!controller || !engine::Playlist::Start("soundtrack")) return;
    engine::Playlist::SetShuffled(true);
    engine::Playlist::FadeTo(controller->m_Volume);
    m_PlayListVolumeAtPauseTime = controller->m_Volume;
}

// Clears the flag, so a second Pause before UnPause can't overwrite the remembered volume with
// that of a faded playlist.
void Music::Pause(float fadeTime) {
    // While a fade-in is still going on, the current volume is too low to be restored later.
    if (std::exchange(m_PlayListFadeInComplete, false))
        m_PlayListVolumeAtPauseTime = engine::Playlist::Volume();
    // Pausing is handed over as the fade's callback, because pausing right here would cut the fade
    // off.
    engine::Playlist::FadeTo(0.0f, fadeTime, engine::Playlist::Pause);
}

void Music::UnPause() {
    constexpr float FadeInSeconds = 4.0f;
    engine::Playlist::Resume();
    engine::Playlist::FadeTo(m_PlayListVolumeAtPauseTime, FadeInSeconds,
                             [] { m_PlayListFadeInComplete = true; });
}
