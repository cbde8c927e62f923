#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/sound/Mixer.h"
#include "engine/sound/SoundRecipe.h"

namespace engine {

// <id>.json in any folder of content/sounds: everything about one sound of the game. It is made from the
// recipe in it, or from sound files.
struct SoundGroup : SoundRecipe {
    FIELDS(SoundGroup)
    std::string bus = "Interface";
    float volume = 1.0f;
    int variations = 4;              // each is made when it is first heard
    std::vector<std::string> files;  // in place of a recipe: names below content/, in Ogg Vorbis
    int mostAtOnce = 6;              // one more ends the oldest
    float fadeIn = 0.01f;            // seconds; only for a loop, which begins anywhere
    float fadeOut = 0.3f;            // for who lets it end in its own time
    // For sounds in the world: full volume up to `near`, silence from `far` on.
    float near = 15.0f;
    float far = 120.0f;

    size_t VariationCount() const;
};

// None, with an error in the log, for what is no Ogg Vorbis file.
std::shared_ptr<SoundClip> LoadSoundFile(std::string_view contentName);

}  // namespace engine
