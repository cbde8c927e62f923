/*
 * Collects float samples from the sound library, from songs played by a Band or from a recording
 * of the running level, and stores them as WAV files with 16 bits per sample. The savers for
 * sounds and songs create the folder first, skip what they can't load and count the files written.
 * SaveRun depends on its order: choose the bus, start recording, start the level, let time run,
 * take the recording.
 */
#include "dev/SoundStudio.h"

#include "dev/LevelViewer.h"
#include "engine/core/Files.h"
#include "engine/math/Numbers.h"
#include "engine/platform/Driver.h"
#include "engine/sound/Band.h"
#include "engine/sound/Song.h"
#include "engine/sound/Sound.h"
#include "engine/sound/SoundGroup.h"
#include "engine/sound/SoundLibrary.h"

namespace SoundStudio {

int SaveSounds(const std::string& idStart, const std::string& folder) {
    if (!engine::CreateFolder(folder)) return 0;
    engine::SoundLibrary library;
    int count = 0;
    for (const std::string& id : library.Ids()) {
        const engine::SoundGroup* group = id.starts_with(idStart) ? library.Find(id) : nullptr;
        if (!group) continue;
        const engine::SoundLibrary::Clip clip = library.PickClip(*group, nullptr);
        std::vector<float> samples = clip->samples;
        for (float& sample : samples) sample *= group->volume;
        count += SaveWav(engine::JoinPath(folder, id + ".wav"), samples, clip->channels);
    }
    return count;
}

int SaveSongs(const std::string& nameStart, const std::string& folder) {
    if (!engine::CreateFolder(folder)) return 0;
    int count = 0;
    for (const std::string& file : engine::ListFiles(engine::ShippedPath("music"), ".json")) {
        const std::string name = file.substr(0, file.rfind('.'));
        // The file named "soundtrack" is left out, even if nameStart matches it.
        if (!name.starts_with(nameStart) || name == "soundtrack") continue;
        const auto song = engine::Song::Load("music/" + name);
        if (!song) continue;
        engine::Band band(song, 1);
        std::vector<float> samples;
        for (size_t i = 0; i < band.PortionCount(); i++) {
            const std::vector<float> portion = band.Play(i);
            // The portions are joined in order, so the whole song is in memory before it is saved.
            samples.insert(samples.end(), portion.begin(), portion.end());
        }
        count += SaveWav(engine::JoinPath(folder, name + ".wav"), samples, 2);
    }
    return count;
}

bool SaveRun(double seconds, const std::string& file, const std::string& onlyBus) {
    if (!onlyBus.empty() && !engine::Sound::SoloBus(onlyBus)) return false;
    engine::Sound::StartRecording();
    LevelViewer::GoTo(GameState::SIM);
    engine::Driver::RunSeconds(seconds);
    return SaveWav(file, engine::Sound::TakeRecording(), 2);
}

// Samples are written in the order given, so for two channels left and right have to alternate
// already.
bool SaveWav(const std::string& file, const std::vector<float>& samples, int channels) {
    engine::Bytes bytes;
    const auto text = [&](std::string_view letters) {
        bytes.insert(bytes.end(), letters.begin(), letters.end());
    };
    const auto number = [&](int value, int size) {
        for (int i = 0; i < size; i++) bytes.push_back(static_cast<uint8_t>(value >> (8 * i)));
    };
    // RestOfHeader counts the bytes between the RIFF size and the samples: 4 for "WAVE", 8 + 16
    // for the format chunk and 8 for the head of the data chunk.
    constexpr int SampleSize = 2, FormatSize = 16, WholeNumbers = 1, RestOfHeader = 36;
    const int dataSize = static_cast<int>(samples.size()) * SampleSize;
    text("RIFF");
    number(RestOfHeader + dataSize, 4);
    text("WAVEfmt ");
    number(FormatSize, 4);
    number(WholeNumbers, 2);
    number(channels, 2);
    number(engine::Mixer::Rate, 4);
    // Bytes per second, followed by bytes per frame: a stereo frame takes 2 * 2 = 4.
    number(engine::Mixer::Rate * channels * SampleSize, 4);
    number(channels * SampleSize, 2);
    number(SampleSize * 8, 2);
    text("data");
    number(dataSize, 4);
    // Both ends of the range scale by 32767, so 1.0 becomes the bytes FF 7F and -1.0 becomes 01
    // 80.
    for (const float sample : samples)
        number(engine::RoundToInt(engine::Clamp(sample, -1.0f, 1.0f) * 32767.0f), SampleSize);
    return engine::ExportFile(file, bytes);
}

}  // namespace SoundStudio
