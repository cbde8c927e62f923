#pragma once

#include <cstdint>
#include <vector>

#include "engine/content/Fields.h"
#include "engine/math/Vector3.h"

namespace engine {

enum class SoundWave { Sine, Triangle, Saw, Square, Noise, Crackle };
enum class SoundFilter { None, LowPass, BandPass, HighPass };

// One thing that sounds: a source, its rise and fall, and a filter. All frequencies are in hertz; several of
// them glide evenly from each to the next while the layer lasts.
struct SoundLayer {
    FIELDS(SoundLayer)
    SoundWave wave = SoundWave::Sine;
    float start = 0.0f;   // seconds into the sound
    float volume = 1.0f;  // beside the other layers
    float attack = 0.002f;
    float hold = 0.0f;
    float decay = 0.1f;  // seconds to a thousandth
    std::vector<float> frequency{440.0f};
    // Struck wood or metal sounds in several tones at once: for each its frequency as a multiple, its volume
    // and its decay as a share.
    std::vector<Vector3> partials;
    float crackles = 50.0f;  // a second
    SoundFilter filter = SoundFilter::None;
    std::vector<float> cutoff{1000.0f};
    float sharpness = 0.7f;
    float tremolo = 0.0f;  // 0 to 1
    float tremoloRate = 6.0f;
    float vibrato = 0.0f;  // as a share of the frequency
    float vibratoRate = 6.0f;

    // A layer can sound again and again: an engine's bangs, a bird's notes, a hubcap that bounces away. In a
    // loop, one without strikes never rises or falls.
    int strikes = 0;
    float every = 0.0f;          // seconds from one to the next; 0 spreads them over the loop
    float slowing = 1.0f;        // each gap as a multiple of the one before
    float fading = 1.0f;         // likewise each volume
    std::vector<float> accents;  // volumes, taken in turn; 0 is a rest
    std::vector<float> tune;     // pitches as multiples, taken in turn
    float looseness = 0.0f;      // how late one may come, as a share of its gap; it is that much softer, too
    float scatter = 0.0f;        // how far its pitch may stray, as a share
};

// A sound written as text.
struct SoundRecipe {
    FIELDS(SoundRecipe)
    std::vector<SoundLayer> layers;
    float loopSeconds = 0.0f;    // 0: it ends by itself
    float pitchSpread = 0.02f;   // how far variations differ, as shares
    float volumeSpread = 0.15f;  // of each layer
    float drive = 0.0f;          // rounds off the peaks: 1 thickens, 4 snarls

    size_t Length() const;  // of every variation, in samples
    // One channel at Mixer::Rate, as loud as it can be. Each variation differs a little, and always in the
    // same way. Any thread may call it.
    std::vector<float> Render(uint32_t variation) const;
};

}  // namespace engine
