#include <gtest/gtest.h>

#include <map>
#include <numeric>
#include <set>

#include "engine/core/Files.h"
#include "engine/sound/SoundGroup.h"
#include "engine/sound/SoundLibrary.h"
#include "tests/view/audio/Loudness.h"

namespace {

// Finds all texts in quotes that look like the id of a sound. Those that end in "_" are only the beginning of
// an id.
void CollectSoundIds(const std::string& text, std::set<std::string>& ids) {
    for (const char* start : {"\"amb_", "\"sfx_", "\"ui_"}) {
        for (size_t at = text.find(start); at != std::string::npos; at = text.find(start, at + 1)) {
            const std::string id = text.substr(at + 1, text.find('"', at + 1) - at - 1);
            if (!id.ends_with('_')) ids.insert(id);
        }
    }
}

// A loop clicks if its wave bends more sharply where end and start meet than elsewhere.
void ExpectNoClickAtSeam(const std::vector<float>& samples) {
    const auto at = [&](int i) { return samples[(samples.size() + i) % samples.size()]; };
    const auto bend = [&](int i) { return std::fabs(at(i - 1) - 2.0f * at(i) + at(i + 1)); };
    float usual = 0.001f;
    for (int i = 2; i < engine::Mixer::Rate / 10; i++) usual = std::max({usual, bend(i), bend(-i)});
    EXPECT_LE(std::max(bend(-1), bend(0)), 1.5f * usual);
}

// Expects a sound of full volume that begins and ends silently, without a constant offset.
void ExpectClean(const std::vector<float>& samples, bool isLoop) {
    ASSERT_GT(samples.size(), 100u);
    EXPECT_NEAR(PeakOf(samples), 1.0f, 1e-4f);
    const double sum = std::accumulate(samples.begin(), samples.end(), 0.0);
    EXPECT_LT(std::fabs(sum / static_cast<double>(samples.size())), 0.03);
    if (isLoop) return ExpectNoClickAtSeam(samples);
    EXPECT_LT(std::fabs(samples.front()), 0.01f);
    EXPECT_LT(std::fabs(samples.back()), 0.01f);
}

// During a pause, only the interface and the music can be heard.
bool IsOnItsBus(const std::string& id, const std::string& bus) {
    if (id.starts_with("sfx_"))
        return bus == "Simulation" || bus == "Sim - Vehicle" || bus == "Sim - HydraulicLoop";
    return bus == (id.starts_with("ui_") ? "Interface" : id.starts_with("amb_") ? "Ambience" : "Music");
}

// How alike two sounds begin, from 0 to 1, where one is shifted by the time at which they fit best.
float LikenessOf(const std::vector<float>& a, const std::vector<float>& b) {
    constexpr int MaxShift = engine::Mixer::Rate / 100, Step = 4;  // a quarter of the samples is enough
    const int length = std::min(static_cast<int>(std::min(a.size(), b.size())), engine::Mixer::Rate / 5);
    const auto fit = [&](const std::vector<float>& one, const std::vector<float>& other, int shift) {
        float sum = 0.0f;
        for (int i = std::max(-shift, 0); i < length - std::max(shift, 0); i += Step)
            sum += one[i] * other[i + shift];
        return std::fabs(sum);
    };
    float best = 0.0f;
    for (int shift = -MaxShift; shift <= MaxShift; shift += Step) best = std::max(best, fit(a, b, shift));
    return best / std::sqrt(fit(a, a, 0) * fit(b, b, 0));
}

}  // namespace

TEST(ShippedSounds, EveryIdOfCodeAndContentHasARecipe) {
    std::set<std::string> ids;
    for (const auto& [folder, extension] : {std::pair("src", ".h"), {"src", ".cpp"}, {"content", ".json"}})
        for (const std::string& file : engine::ListFilesRecursive(folder, extension))
            CollectSoundIds(*engine::ReadTextFile(engine::JoinPath(folder, file)), ids);
    EXPECT_GT(ids.size(), 143u);  // fewer would mean that the search misses some
    engine::SoundLibrary library;
    for (const std::string& id : ids) EXPECT_TRUE(library.Find(id)) << id;
}

// The sounds of a folder are used side by side, so they have to be about equally loud.
class SoundFolder : public testing::TestWithParam<const char*> {};

TEST_P(SoundFolder, IsCleanAndEven) {
    engine::SoundLibrary library;
    std::map<std::string, std::multimap<float, std::string>> byFolder;
    const std::string top = engine::ContentPath(std::string("sounds/") + GetParam());
    for (const std::string& file : engine::ListFilesRecursive(top, ".json")) {
        const size_t start = file.rfind('/') + 1;
        const std::string id = file.substr(start, file.rfind('.') - start);
        SCOPED_TRACE(id);
        const engine::SoundGroup* group = library.Find(id);
        ASSERT_TRUE(group);
        const auto clip = library.PickClip(*group, nullptr);
        EXPECT_EQ(clip->isLoop, id.ends_with("_lp"));
        EXPECT_TRUE(IsOnItsBus(id, group->bus));
        ExpectClean(clip->samples, clip->isLoop);

        const float loudness = LoudnessOf(clip->samples) + 20.0f * std::log10(group->volume);
        EXPECT_GT(loudness, -45.0f);
        byFolder[file.substr(0, start)].emplace(loudness, id);
        const bool isInterface = id.starts_with("ui_") && !clip->isLoop;
        EXPECT_LE(group->volume, isInterface ? 0.6f : 0.9f);
        EXPECT_TRUE(!isInterface || clip->FrameCount() < engine::Mixer::Rate * 3 / 2);
    }
    EXPECT_FALSE(byFolder.empty());
    // Within a folder, loudness differs by 12 dB at most.
    for (const auto& [folder, fellows] : byFolder)
        EXPECT_LE(fellows.rbegin()->first - fellows.begin()->first, 12.0f)
            << fellows.rbegin()->second << " and " << fellows.begin()->second;
}

constexpr const char* TopSoundFolders[] = {"ambience", "bridge", "interface", "music", "run", "vehicles"};
INSTANTIATE_TEST_SUITE_P(ShippedSounds, SoundFolder, testing::ValuesIn(TopSoundFolders),
                         [](const auto& info) { return std::string(info.param); });

TEST(ShippedSounds, AllLieInTheFoldersThatAreChecked) {
    const std::string sounds = engine::ContentPath("sounds");
    EXPECT_TRUE(std::ranges::equal(engine::ListFolders(sounds), TopSoundFolders));
    EXPECT_TRUE(engine::ListFiles(sounds).empty());
}

// These are heard hundreds of times an hour.
TEST(ShippedSounds, WhatBreaksAndIsPlacedNeverSoundsTheSameTwice) {
    engine::SoundLibrary library;
    for (const std::string& id : library.Ids()) {
        if (!id.starts_with("sfx_bridgeFail_") && !id.ends_with("_place")) continue;
        const engine::SoundGroup& group = *library.Find(id);
        const auto count = static_cast<uint32_t>(group.VariationCount());
        const std::vector<float> first = group.Render(0);
        float likeness = 0.0f;
        for (uint32_t i = 1; i < count; i++) likeness += LikenessOf(first, group.Render(i));
        EXPECT_LT(likeness / static_cast<float>(count - 1), 0.6f) << id;
    }
}
