#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/sound/Mixer.h"
#include "engine/sound/SoundRecipe.h"

namespace engine {

// Everything about one sound of the game, as written in <id>.json in any folder below content/sounds. The
// sound is rendered from the recipe in that file or read from sound files.
struct SoundGroup : SoundRecipe {
    FIELDS(SoundGroup)
    std::string bus = "Interface";
    float volume = 1.0f;
    int variations = 4;  // number of slightly different versions; each is rendered when it is first played
    // Used instead of the recipe: Ogg Vorbis files, with names relative to content/.
    std::vector<std::string> files;
    int maxAtOnce = 6;     // if there are more, the oldest one ends
    float fadeIn = 0.01f;  // in seconds; only for loops, which start at a random place
    float fadeOut = 0.3f;  // in seconds; see Voice::FadeOutSeconds()
    // For loops: ids of sounds that are heard with it now and then, such as the birds of a forest.
    std::vector<std::string> calls;
    float callPause = 5.0f;  // seconds of silence between two calls, on average
    // For sounds with a position: full volume up to the distance `near`, silence from `far` on.
    float near = 15.0f;
    float far = 120.0f;

    size_t VariationCount() const;
};

// Returns null and logs an error if the file is missing or isn't Ogg Vorbis.
std::shared_ptr<SoundClip> LoadSoundFile(std::string_view contentName);

}  // namespace engine
