#include "view/audio/MFilter.h"

#include <gtest/gtest.h>

#include <cmath>

#include "engine/math/Numbers.h"
#include "engine/scene/SceneObject.h"
#include "tests/view/audio/Loudness.h"

namespace {

MFilter& MakeFilter(FilterType type, double gain, float volume = 1.0f) {
    MFilter& filter = engine::SceneObject::Make("Filter").Add<MFilter>();
    filter.Type = type;
    filter.Frequency = 400.0;
    filter.Gain = gain;
    filter.Vol = volume;
    filter.LateUpdate();
    return filter;
}

std::vector<float> Filtered(MFilter& filter, std::vector<float> samples, int channels = 1) {
    filter.GetBiquad().Process(samples.data(), static_cast<int>(samples.size()) / channels, channels);
    return samples;
}

}  // namespace

// Expected volumes, where 1 is unchanged. The gain of 6 dB doubles a tone. At the filter's own frequency (400
// Hz), a shelf has reached half of its gain in decibels, which is 1.41.
TEST(MFilter, EachKindShapesLowMiddleAndHighTones) {
    const struct {
        FilterType type;
        float gains[3];  // at 10, 400 and 12000 Hz
    } cases[] = {
        {FilterType::Allpass, {1.0f, 1.0f, 1.0f}},    {FilterType::LowPass, {1.0f, 0.6f, 0.0f}},
        {FilterType::Notch, {1.0f, 0.0f, 1.0f}},      {FilterType::LowShelf, {2.0f, 1.41f, 1.0f}},
        {FilterType::HighShelf, {1.0f, 1.41f, 2.0f}},
    };
    for (const auto& [type, gains] : cases) {
        const float* expected = gains;
        for (const float frequency : {10.0f, 400.0f, 12000.0f}) {
            std::vector<float> tone(engine::Mixer::Rate / 5);
            for (size_t i = 0; i < tone.size(); i++)
                tone[i] = 0.1f * std::sin(2.0f * engine::Pi * frequency * static_cast<float>(i) /
                                          engine::Mixer::Rate);
            tone = Filtered(MakeFilter(type, 6.0), tone);
            // The filter needs a moment before its tone is steady.
            tone.erase(tone.begin(), tone.begin() + engine::Mixer::Rate / 10);
            EXPECT_NEAR(PeakOf(tone) / 0.1f, *expected++, 0.03f)
                << static_cast<int>(type) << " at " << frequency;
        }
    }
}

// The expected numbers were calculated outside of the game, with the usual formulas for such filters at
// 48,000 samples a second.
TEST(MFilter, GivesKnownSamplesAndSurvivesBadOnes) {
    MFilter& shelf = MakeFilter(FilterType::HighShelf, 6.0);
    EXPECT_NEAR(shelf.GetCoefficients().b1, -7.97171, 1e-5);
    EXPECT_NEAR(shelf.GetCoefficients().a2, 1.89690, 1e-5);
    const std::vector<float> heard = Filtered(shelf, {NAN, 0.1f, INFINITY, 0.0f});
    const float expected[] = {0.0f, 0.196564f, -0.005805f, -0.005567f};
    for (size_t i = 0; i < heard.size(); i++) EXPECT_NEAR(heard[i], expected[i], 1e-6f) << i;

    MFilter& doubling = MakeFilter(FilterType::LowShelf, 0.0, 2.0f);
    EXPECT_EQ(Filtered(doubling, {0.25f, -1.0f}, 2), (std::vector{0.5f, -1.0f}));
    EXPECT_EQ(Filtered(doubling, {1.0f, 0.25f, 0.25f, 0.25f}, 4), (std::vector{1.0f, 0.5f, 0.25f, 0.25f}));
}
