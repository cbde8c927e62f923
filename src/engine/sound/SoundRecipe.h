#pragma once

#include <cstdint>
#include <vector>

#include "engine/content/Fields.h"
#include "engine/math/Vector3.h"

namespace engine {

enum class SoundWave { Sine, Triangle, Saw, Square, Noise, Crackle, String };
enum class SoundFilter { None, LowPass, BandPass, HighPass };

// One layer of a sound: a wave or noise, how its volume rises and falls, and a filter. Frequencies are in
// hertz. If `frequency` or `cutoff` lists several values, the layer glides from each to the next, evenly over
// its length.
struct SoundLayer {
    FIELDS(SoundLayer)
    SoundWave wave = SoundWave::Sine;
    float start = 0.0f;   // seconds after the start of the sound
    float volume = 1.0f;  // relative to the other layers
    // In seconds: `attack` until full volume, `hold` at full volume.
    float attack = 0.002f;
    float hold = 0.0f;
    float decay = 0.1f;  // seconds until the volume has fallen to a thousandth
    std::vector<float> frequency{440.0f};
    // Several tones that sound together, as in struck wood or metal. Each has a factor for the frequency, a
    // volume and a factor for the decay.
    std::vector<Vector3> partials;
    float crackles = 50.0f;  // per second, for SoundWave::Crackle
    // For SoundWave::String, a plucked one: the place where it is plucked, as a share of its length, how soft
    // the finger is, and how fast the string loses its brightness. All from 0 to 1.
    float plucked = 0.2f;
    float finger = 0.3f;
    float dullness = 0.3f;
    SoundFilter filter = SoundFilter::None;
    std::vector<float> cutoff{1000.0f};
    // Resonance of the filter at its cutoff frequency.
    float sharpness = 0.7f;
    float tremolo = 0.0f;  // how much the volume trembles, from 0 to 1
    float tremoloRate = 6.0f;
    float vibrato = 0.0f;  // how much the pitch trembles, as a share of the frequency
    float vibratoRate = 6.0f;
    float vibratoGrowth = 0.0f;  // seconds until the vibrato has grown to its full size
    bool isHeld = false;         // in music, `hold` lasts as long as the note, like a breath or a bow

    // A layer can be repeated, like the bangs of an engine, the notes of a bird or the bounces of a hubcap.
    // In a loop, a layer with 0 strikes sounds all the time, without attack and decay.
    int strikes = 0;
    float every = 0.0f;          // seconds between two strikes; 0 spreads them evenly over the loop
    float slowing = 1.0f;        // factor from each gap to the next
    float fading = 1.0f;         // factor from each strike's volume to the next
    std::vector<float> accents;  // volumes of the strikes, repeated when the list ends; 0 leaves one out
    std::vector<float> tune;     // factors for the pitch of the strikes, repeated when the list ends
    // Largest random delay, as a share of the gap; also makes strikes randomly softer.
    float looseness = 0.0f;
    float scatter = 0.0f;  // largest random change of the pitch, as a share
};

// A sound described by numbers in a content file, from which its samples are rendered.
struct SoundRecipe {
    FIELDS(SoundRecipe)
    std::vector<SoundLayer> layers;
    float loopSeconds = 0.0f;    // length of the loop; 0 if the sound isn't a loop
    float pitchSpread = 0.02f;   // largest random change of the pitch between variations, as a share
    float volumeSpread = 0.15f;  // the same for the volume of each layer
    float drive = 0.0f;          // distortion that rounds off loud samples: 1 sounds fuller, 4 is harsh

    size_t Length() const;  // in samples, the same for every variation
    // Returns one channel at Mixer::Rate, scaled to full volume. The same variation always gives the same
    // samples. May be called on any thread.
    std::vector<float> Render(uint32_t variation) const;
    // The recipe of one note of an instrument. `pitch` is a factor for all frequencies but those of noise.
    // Soft notes are duller, and low ones ring longer.
    SoundRecipe OfNote(float pitch, float seconds, float strength) const;
};

}  // namespace engine
