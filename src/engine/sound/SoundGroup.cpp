/*
 * Decodes Ogg Vorbis files into clips of interleaved float samples at the mixer's rate.
 * LoadSoundFile holds the whole file in memory, ReadSource hands it to the decoder piece by piece,
 * and Resample converts the decoded samples at the end. VariationCount tells how many clips a
 * group can have.
 */
#include "engine/sound/SoundGroup.h"

#include <vorbis/vorbisfile.h>

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"

namespace engine {

FIELDS_OF_DERIVED(SoundGroup, SoundRecipe, bus, volume, variations, files, maxAtOnce, fadeIn, fadeOut, calls,
                  callPause, near, far)

size_t SoundGroup::VariationCount() const {
    // At least 1 without files, even if the field is 0 or negative, so that variation 0 can be
    // picked.
    return files.empty() ? static_cast<size_t>(std::max(variations, 1)) : files.size();
}

namespace {

// A file in memory, and the decoder's position in it.
struct Source {
    Bytes bytes;
    size_t position = 0;
};

// Works like fread: it copies whole items only and returns their number. At the end of the data
// that is 0, which the decoder takes as the end of the file.
size_t ReadSource(void* target, size_t size, size_t count, void* source) {
    auto& from = *static_cast<Source*>(source);
    const size_t items = size == 0 ? 0 : std::min(count, (from.bytes.size() - from.position) / size);
    std::copy_n(from.bytes.begin() + static_cast<ptrdiff_t>(from.position), items * size,
                static_cast<uint8_t*>(target));
    from.position += items * size;
    return items;
}

// Converts samples to Mixer::Rate by linear interpolation.
std::vector<float> Resample(const std::vector<float>& samples, int channels, long rate) {
    if (rate == Mixer::Rate) return samples;
    const size_t frames = samples.size() / static_cast<size_t>(channels);
    const double step = static_cast<double>(rate) / Mixer::Rate;
    std::vector<float> changed;
    // Each result lies between two frames, so the last frame has no successor and ends the loop.
    // At half of Mixer::Rate the step is 0.5, and 3 frames give 4, at 0, 0.5, 1 and 1.5.
    for (double position = 0.0; position + 1.0 < static_cast<double>(frames); position += step) {
        const auto frame = static_cast<size_t>(position);
        const auto fraction = static_cast<float>(position - static_cast<double>(frame));
        for (int channel = 0; channel < channels; channel++) {
            const float* at = &samples[frame * static_cast<size_t>(channels) + static_cast<size_t>(channel)];
            changed.push_back(at[0] + (at[channels] - at[0]) * fraction);
        }
    }
    return changed;
}

}  // namespace

std::shared_ptr<SoundClip> LoadSoundFile(std::string_view contentName) {
    auto bytes = ReadFile(ContentPath(contentName));
    // A file that can't be read becomes empty data, which fails to open below and is logged there.
    Source source{bytes ? std::move(*bytes) : Bytes(), 0};
    OggVorbis_File file{};
    // Without a seek function, the decoder reads the file from start to end.
    if (ov_open_callbacks(&source, &file, nullptr, 0, {ReadSource, nullptr, nullptr, nullptr}) != 0) {
        LogError(std::string(contentName) + ": no Ogg Vorbis file");
        return nullptr;
    }
    // Copied, because ov_clear frees the decoder's own data before the rate is used.
    const vorbis_info info = *ov_info(&file, -1);
    auto clip = std::make_shared<SoundClip>();
    // Further channels are dropped: a file with 6 keeps its first two.
    clip->channels = std::min(info.channels, 2);
    float** channels = nullptr;
    int section = 0;
    while (const long frames = ov_read_float(&file, &channels, 4096, &section)) {
        if (frames < 0) continue;  // a damaged part; the rest of the file can still be played
        for (long i = 0; i < frames; i++)
            for (int channel = 0; channel < clip->channels; channel++)
                clip->samples.push_back(channels[channel][i]);
    }
    ov_clear(&file);
    clip->samples = Resample(clip->samples, clip->channels, info.rate);
    return clip;
}

}  // namespace engine
