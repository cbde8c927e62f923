/*
 * Turns clips, whole songs or a recorded run of the level into lists of float samples and writes
 * them as 16-bit WAV files. SaveSounds, SaveSongs and SaveRun differ only in where the samples
 * come from; they all end in SaveWav, which builds the file in memory and exports it in one go.
 */
#include "dev/SoundExporter.h"

#include "dev/LevelViewer.h"
#include "engine/core/Files.h"
#include "engine/math/Numbers.h"
#include "engine/platform/Driver.h"
#include "engine/sound/Song.h"
#include "engine/sound/SongRenderer.h"
#include "engine/sound/Sound.h"
#include "engine/sound/SoundGroup.h"
#include "engine/sound/SoundLibrary.h"

namespace SoundExporter {

int SaveSounds(const std::string& idStart, const std::string& folder) {
    if (!engine::CreateFolder(folder)) return 0;
    engine::SoundLibrary library;
    int count = 0;
    for (const std::string& id : library.Ids()) {
        const engine::SoundGroup* group = id.starts_with(idStart) ? library.Find(id) : nullptr;
        if (!group) continue;
        const engine::SoundLibrary::Clip clip = library.PickClip(*group, nullptr);
        // A copy, so that the volume doesn't change the samples that the clip holds.
        std::vector<float> samples = clip->samples;
        for (float& sample : samples) sample *= group->volume;
        // The bool adds 1 or 0, so a file that couldn't be saved isn't counted.
        count += SaveWav(engine::JoinPath(folder, id + ".wav"), samples, clip->channels);
    }
    return count;
}

int SaveSongs(const std::string& nameStart, const std::string& folder) {
    if (!engine::CreateFolder(folder)) return 0;
    int count = 0;
    for (const std::string& file : engine::ListFiles(engine::ContentPath("music"), ".json")) {
        const std::string name = file.substr(0, file.rfind('.'));
        if (!name.starts_with(nameStart) || name == "soundtrack") continue;
        const auto song = engine::Song::Load("music/" + name);
        if (!song) continue;
        engine::SongRenderer renderer(song, 1);
        std::vector<float> samples;
        for (size_t i = 0; i < renderer.PortionCount(); i++) {
            const std::vector<float> portion = renderer.Render(i);
            samples.insert(samples.end(), portion.begin(), portion.end());
        }
        count += SaveWav(engine::JoinPath(folder, name + ".wav"), samples, 2);
    }
    return count;
}

bool SaveRun(double seconds, const std::string& file, const std::string& onlyBus) {
    // If the bus can't be soloed, nothing is recorded and the level doesn't start.
    if (!onlyBus.empty() && !engine::Sound::SoloBus(onlyBus)) return false;
    // Recording starts before the level goes into SIM, so the first sounds of the run are in the
    // file.
    engine::Sound::StartRecording();
    LevelViewer::GoTo(GameState::SIM);
    engine::Driver::RunSeconds(seconds);
    return SaveWav(file, engine::Sound::TakeRecording(), 2);
}

bool SaveWav(const std::string& file, const std::vector<float>& samples, int channels) {
    engine::Bytes bytes;
    const auto writeText = [&](std::string_view letters) {
        bytes.insert(bytes.end(), letters.begin(), letters.end());
    };
    const auto writeNumber = [&](int value, int size) {
        // Lowest byte first, as WAV needs it: 1000 in two bytes becomes E8 03.
        for (int i = 0; i < size; i++) bytes.push_back(static_cast<uint8_t>(value >> (8 * i)));
    };
    constexpr int SampleSize = 2, FormatSize = 16, PcmFormat = 1, RestOfHeader = 36;
    const int dataSize = static_cast<int>(samples.size()) * SampleSize;
    writeText("RIFF");
    // This size leaves out the first 8 bytes of the file: 100 samples take 200 bytes, so it is
    // 236, and the file has 244.
    writeNumber(RestOfHeader + dataSize, 4);
    writeText("WAVEfmt ");
    writeNumber(FormatSize, 4);
    writeNumber(PcmFormat, 2);
    writeNumber(channels, 2);
    writeNumber(engine::Mixer::Rate, 4);
    writeNumber(engine::Mixer::Rate * channels * SampleSize, 4);
    writeNumber(channels * SampleSize, 2);
    writeNumber(SampleSize * 8, 2);
    writeText("data");
    writeNumber(dataSize, 4);
    // Without the clamp, a sample of 1.5 would give about 49150, which reads as a negative number
    // in 16 bits.
    for (const float sample : samples)
        writeNumber(engine::RoundToInt(engine::Clamp(sample, -1.0f, 1.0f) * 32767.0f), SampleSize);
    return engine::ExportFile(file, bytes);
}

}  // namespace SoundExporter
