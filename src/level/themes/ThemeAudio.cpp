/*
 * Plays one ambient loop for the theme and three water loops at the average position of the banks'
 * spawn points, and fades them out again. The voices in the static members are needed to stop the
 * loops, so a new start first stops what is still held there. Play and Stop handle both kinds,
 * while the water functions leave the theme's loop alone.
 */
#include "level/themes/ThemeAudio.h"

#include <utility>

#include "engine/core/Log.h"
#include "level/terrain/TerrainIsland.h"
#include "level/terrain/TerrainIslands.h"
#include "level/themes/ThemeStub.h"

void ThemeAudio::Play(ThemeAudioClip clip) {
    if (m_ThemeAudioInstance) {
        engine::LogWarning("Trying to start multiple theme ambient tracks. Only one should play at a time.");
        Stop();
    }
    m_ThemeAudioInstance = engine::Sound::Play(GetAudioGroupForThemeAudioClip(clip));
    PlayWaterSounds();
}

void ThemeAudio::Stop() {
    // The exchange empties the member at once, so Play sees no running track even while the old
    // one is still fading.
    std::exchange(m_ThemeAudioInstance, {}).FadeOut(FADE_OUT_SECONDS);
    StopWaterSounds();
}

void ThemeAudio::PlayWaterSounds() {
    StopWaterSounds();  // without their voices, the old loops could never be stopped
    const engine::Vector3 origin = GetAmbientAudioOrigin();
    m_WaterInstances = {engine::Sound::PlayAt("amb_spot_water_close_lp", origin),
                        engine::Sound::PlayAt("amb_spot_water_medium_lp", origin),
                        engine::Sound::PlayAt("amb_spot_water_far_lp", origin)};
}

void ThemeAudio::StopWaterSounds() {
    for (engine::Voice& voice : m_WaterInstances) std::exchange(voice, {}).FadeOut(FADE_OUT_SECONDS);
}

engine::Vector3 ThemeAudio::GetAmbientAudioOrigin() {
    const TerrainIsland *left = TerrainIslands::GetLeftTerrain(), *right = TerrainIslands::GetRightTerrain();
    // Missing banks or spawn points only cause a warning; the water sounds are still started at
    // the position returned below.
    if (!left || !right)
        engine::LogWarning("Could not find terrains for computing ambient audio origin");
    else if (!left->m_SpawnPoint || !right->m_SpawnPoint)
        engine::LogWarning("Terrains require spawn points to compute ambient audio origin");
    return TerrainIslands::GetAveragePositionOfBookendSpawnPoints();
}

std::string_view ThemeAudio::GetAudioGroupForThemeAudioClip(ThemeAudioClip clip) {
    switch (clip) {
        case ThemeAudioClip::PINEMOUNTAINS:
            return "amb_biome_alpineMeadow_lp";
        case ThemeAudioClip::VOLCANO:
            return "amb_biome_volcano_lp";
        case ThemeAudioClip::SAVANNA:
            return "amb_biome_savanna_lp";
        case ThemeAudioClip::ZENGARDENS:
            return "amb_biome_zengardens_lp";
        case ThemeAudioClip::WESTERN:
            return "amb_biome_western_lp";
        case ThemeAudioClip::STEAMPUNK:
            return "amb_biome_steamtown_lp";
        // NONE ends up here, as does a clip without a case of its own, so a new clip has to be
        // added above.
        default:
            return "";
    }
}
