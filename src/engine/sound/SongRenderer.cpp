/*
 * Renders a song as stereo samples, one portion at a time. A note is rendered whole in the portion
 * where it begins and added to a buffer that may reach far beyond it; the front of that buffer is
 * then cut off, given its echo and returned. The buffer, the echoes and the random numbers carry
 * over from one call to the next, which is why the order of the portions matters.
 */
#include "engine/sound/SongRenderer.h"

#include <algorithm>

#include "engine/math/Numbers.h"
#include "engine/sound/SoundGroup.h"

namespace engine {
namespace {

constexpr float PortionSeconds = static_cast<float>(SongRenderer::PortionFrames) / Mixer::Rate;

}  // namespace

size_t SongRenderer::PortionCount() const {
    constexpr float Breath = 1.5f;
    // The cast rounds down, so one more portion holds the rest.
    return static_cast<size_t>((m_Song->Seconds() + Breath) / PortionSeconds) + 1;
}

std::vector<float> SongRenderer::Render(size_t portion) {
    const float start = static_cast<float>(portion) * PortionSeconds;
    // Relies on notes sorted by time. A note right at the end is left to the next portion.
    const auto first = std::ranges::lower_bound(m_Song->notes, start, {}, &Song::Note::time);
    const auto end = std::ranges::lower_bound(m_Song->notes, start + PortionSeconds, {}, &Song::Note::time);
    // Fills up with silence if too little sounds, but keeps longer tails of earlier notes.
    m_Ahead.resize(std::max(m_Ahead.size(), PortionFrames * 2));
    std::for_each(first, end, [&](const Song::Note& note) { AddNote(note, note.time - start); });
    const auto cut = m_Ahead.begin() + PortionFrames * 2;
    std::vector<float> samples(m_Ahead.begin(), cut);
    // Now the buffer begins where the next portion does.
    m_Ahead.erase(m_Ahead.begin(), cut);
    AddReverb(samples);
    return samples;
}

void SongRenderer::AddNote(const Song::Note& note, float wait) {
    const SongPart& part = m_Song->parts[note.part];
    if (!part.sound) return;
    // Only ever later, as samples before this portion are already gone.
    wait += part.looseness * std::fabs(m_Random.Next());
    const float strength = note.strength * (1.0f + 0.08f * m_Random.Next());
    const float pitch = Pow(2.0f, static_cast<float>(note.halfTones) / 12.0f);
    const std::vector<float> samples =
        part.sound->OfNote(pitch, note.seconds, strength).Render(static_cast<uint32_t>(m_Random.Below(1000)));
    const float volume = m_Song->volume * part.volume * part.sound->volume * strength;
    // The squares of both add up to the same at any side, so a part keeps its power: 1 and 1 in
    // the middle, 1.41 and 0 at the left.
    const float left = volume * std::sqrt(1.0f - part.side), right = volume * std::sqrt(1.0f + part.side);
    // Doubled after the cast, so that it is even and starts with a left sample.
    size_t index = static_cast<size_t>(wait * Mixer::Rate) * 2;
    m_Ahead.resize(std::max(m_Ahead.size(), index + samples.size() * 2));
    for (const float sample : samples) {
        m_Ahead[index++] += sample * left;
        m_Ahead[index++] += sample * right;
    }
}

// Four echoes of different lengths feed each other, and each time a little of their brightness is lost.
void SongRenderer::AddReverb(std::vector<float>& samples) {
    // In frames. A room makes some pitches ring and others vanish; with these lengths, all half tones are
    // heard alike.
    constexpr size_t Lengths[] = {1739, 2332, 3292, 3931};
    constexpr float Brightness = 0.35f, Feedback = 0.75f;
    // Changes something only in the first call; later the echoes go on.
    for (size_t i = 0; i < std::size(Lengths); i++) m_Echoes[i].samples.resize(Lengths[i]);
    for (size_t frame = 0; frame < samples.size(); frame += 2) {
        float sum = 0.0f;
        for (Echo& echo : m_Echoes) {
            // The tiny number keeps silence from ending in denormal numbers, which are slow to calculate.
            echo.dulled += (echo.samples[echo.index] - echo.dulled) * Brightness + 1e-18f;
            sum += echo.dulled;
        }
        float heard[2] = {};
        for (size_t i = 0; i < std::size(m_Echoes); i++) {
            Echo& echo = m_Echoes[i];
            // Taking half the sum from each spreads the sound over all four without changing its
            // energy: 1, 0, 0, 0 becomes 0.5, -0.5, -0.5, -0.5. So it is the feedback below 1 that
            // lets the echo fade. The sum must be complete before anything is written.
            echo.samples[echo.index] = samples[frame + i % 2] + (echo.dulled - sum * 0.5f) * Feedback;
            echo.index = (echo.index + 1) % echo.samples.size();
            heard[i % 2] += echo.dulled;
        }
        samples[frame] += heard[0] * m_Song->room;
        samples[frame + 1] += heard[1] * m_Song->room;
    }
}

}  // namespace engine
