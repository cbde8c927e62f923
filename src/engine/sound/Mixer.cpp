/*
 * Adds up the playing voices to stereo sound, block by block. In each block, MixVoice() reads a
 * voice's clip, applies loudness and effect and adds the result to the voice's bus. MixBus() then
 * filters each bus and adds it to the output, and Limit() lowers the sum where it is too loud. The
 * other public methods change or read the state between blocks. One mutex guards that state, and
 * the private methods rely on their caller to hold it. Mixing only counts ended clips, so
 * FreeEndedClips() has to be called again and again to release them.
 */
#include "engine/sound/Mixer.h"

#include <algorithm>
#include <cmath>

#include "engine/math/Numbers.h"

namespace engine {
namespace {

// In seconds. Faster changes would be heard as clicks.
constexpr float MinFade = 0.005f;
constexpr float MaxCutoff = 20000.0f;  // in hertz; from here on the low-pass filter does nothing

// Cubic interpolation from b (t = 0) to c (t = 1), with the samples before and after them.
float InterpolateCubic(float a, float b, float c, float d, float t) {
    // The slope at b and c is half the difference of their neighbours, so the curve has no kink
    // where one pair of samples meets the next.
    const float slopeB = (c - a) * 0.5f, slopeC = (d - b) * 0.5f, rise = b - c;
    return b +
           t * (slopeB + t * (-3.0f * rise - 2.0f * slopeB - slopeC + t * (2.0f * rise + slopeB + slopeC)));
}

// `position` is a frame of the clip and may be fractional.
float SampleAt(const SoundClip& clip, int64_t length, double position, int channel) {
    const auto at = [&](int64_t frame) {
        if (frame < 0 || frame >= length) {
            if (!clip.isLoop) return 0.0f;
            // Adding the length first lets frame -1 wrap to the last frame, because % would keep
            // it negative.
            frame = (frame + length) % length;
        }
        return clip.samples[static_cast<size_t>(frame * clip.channels + channel)];
    };
    const auto frame = static_cast<int64_t>(position);
    return InterpolateCubic(at(frame - 1), at(frame), at(frame + 1), at(frame + 2),
                            static_cast<float>(position - static_cast<double>(frame)));
}

}  // namespace

// Starts from the present value, also in the middle of an earlier ramp. At least one frame is
// left, so that the next Advance() reaches the target.
void Mixer::Ramp::Set(float newTarget, float seconds) {
    target = newTarget;
    framesLeft = std::max(static_cast<int>(seconds * Rate), 1);
}

float Mixer::Ramp::Advance(int frames) {
    if (framesLeft <= frames) {
        value = target;
        framesLeft = 0;
    } else {
        // Covers the share of the remaining way that fits the remaining time, which gives a
        // straight line. From 0 to 1 with 1024 frames left, 256 frames add 1 * 256/1024 = 0.25,
        // and the next 256 add 0.75 * 256/768 = 0.25 again.
        value += (target - value) * static_cast<float>(frames) / static_cast<float>(framesLeft);
        framesLeft -= frames;
    }
    return value;
}

// The ramps must also run in silence, or a fade would only begin with the next sound.
void Mixer::Bus::AdvanceSilently(int frames) {
    volume.Advance(frames);
    cutoff.Advance(frames);
    low[0] = low[1] = 0.0f;
}

// Drops all voices, because their bus indices might not exist any more. The sample buffers get
// their full size here, so that mixing needn't allocate them.
void Mixer::SetBusCount(size_t count) {
    std::lock_guard lock(m_Mutex);
    m_Voices.clear();
    m_Buses.assign(count, {});
    for (Bus& bus : m_Buses) {
        bus.volume.Jump(1.0f);
        bus.cutoff.Jump(MaxCutoff);
        bus.samples.resize(BlockSize * 2);
    }
}

uint64_t Mixer::Start(std::shared_ptr<const SoundClip> clip, const VoiceSettings& settings) {
    Voice voice;
    voice.clips.push_back(std::move(clip));
    voice.bus = settings.bus;
    voice.volume = settings.volume;
    voice.pan = settings.pan;
    voice.nearness = settings.nearness;
    voice.framesUntilStart = static_cast<int64_t>(settings.delay * Rate);
    voice.pitch.Jump(settings.pitch);
    voice.position = settings.skipped * Rate;
    voice.fade.Jump(settings.fadeIn > 0.0f ? 0.0f : 1.0f);
    voice.fade.Set(1.0f, settings.fadeIn);
    // The first block then rises from silence. Without a fade-in they stay at -1, and the clip
    // begins at its full loudness.
    if (settings.fadeIn > 0.0f) voice.left = voice.right = 0.0f;
    std::lock_guard lock(m_Mutex);
    // Ids start at 1, so the default 0 finds no voice. A voice that is ending can't take another
    // clip, and a new voice is started instead.
    if (Voice* before = Find(settings.after); before && !before->isEnding) {
        before->clips.push_back(voice.clips[0]);
        return before->id;
    }
    voice.id = ++m_LastVoice;
    m_Voices.push_back(std::move(voice));
    return m_LastVoice;
}

Mixer::Voice* Mixer::Find(uint64_t voice) {
    for (Voice& known : m_Voices)
        if (known.id == voice) return &known;
    return nullptr;
}

bool Mixer::IsPlaying(uint64_t voice) const {
    std::lock_guard lock(m_Mutex);
    const Voice* known = const_cast<Mixer*>(this)->Find(voice);
    return known && !known->isEnding;
}

size_t Mixer::ClipsLeft(uint64_t voice) const {
    std::lock_guard lock(m_Mutex);
    const Voice* known = const_cast<Mixer*>(this)->Find(voice);
    return known ? known->ClipsLeft() : 0;
}

void Mixer::FreeEndedClips() {
    std::lock_guard lock(m_Mutex);
    // Removing clips from the front while counting down keeps `endedClips` the index of the
    // playing clip: with three clips and one ended, index 1 becomes index 0.
    for (Voice& voice : m_Voices)
        for (; voice.endedClips > 0; voice.endedClips--) voice.clips.erase(voice.clips.begin());
    std::erase_if(m_Voices, [](const Voice& voice) { return voice.clips.empty(); });
}

void Mixer::SetVolume(uint64_t voice, float volume) {
    std::lock_guard lock(m_Mutex);
    if (Voice* known = Find(voice)) known->volume = volume;
}

void Mixer::SetPitch(uint64_t voice, float pitch, float seconds) {
    std::lock_guard lock(m_Mutex);
    if (Voice* known = Find(voice)) known->pitch.Set(pitch, std::max(seconds, MinFade));
}

void Mixer::SetPanAndNearness(uint64_t voice, float pan, float nearness) {
    std::lock_guard lock(m_Mutex);
    Voice* known = Find(voice);
    if (!known) return;
    known->pan = pan;
    known->nearness = nearness;
}

void Mixer::FadeOut(uint64_t voice, float seconds) {
    std::lock_guard lock(m_Mutex);
    Voice* known = Find(voice);
    if (!known) return;
    // The voice counts as ending from now on, so IsPlaying() is false during the fade. MixVoice()
    // drops its clips when the fade is over.
    known->fade.Set(0.0f, std::max(seconds, MinFade));
    known->isEnding = true;
}

void Mixer::SetEffect(uint64_t voice, std::shared_ptr<SoundEffect> effect) {
    std::lock_guard lock(m_Mutex);
    // The previous effect moves into the parameter, which outlives the lock. If this was its last
    // owner, it is destroyed without making the sound thread wait.
    if (Voice* known = Find(voice)) known->effect.swap(effect);
}

void Mixer::SetBusVolume(int bus, float volume, float seconds) {
    std::lock_guard lock(m_Mutex);
    m_Buses[static_cast<size_t>(bus)].volume.Set(volume, std::max(seconds, MinFade));
}

void Mixer::SetBusLowPass(int bus, float cutoff, float seconds) {
    std::lock_guard lock(m_Mutex);
    // Without this limit, a ramp down from a far higher cutoff would spend much of its time where
    // the filter does nothing.
    m_Buses[static_cast<size_t>(bus)].cutoff.Set(std::min(cutoff, MaxCutoff), std::max(seconds, MinFade));
}

void Mixer::PauseBus(int bus, bool paused) {
    std::lock_guard lock(m_Mutex);
    // This only sets the flag. The voices stop once the bus volume is 0, so the caller has to set
    // that too, as Buses::Apply() does.
    m_Buses[static_cast<size_t>(bus)].isPaused = paused;
}

void Mixer::FadeOutBus(int bus, float seconds) {
    std::lock_guard lock(m_Mutex);
    for (Voice& voice : m_Voices) {
        if (voice.bus != bus) continue;
        voice.fade.Set(0.0f, std::max(seconds, MinFade));
        voice.isEnding = true;
    }
}

double Mixer::Clock() const {
    std::lock_guard lock(m_Mutex);
    return static_cast<double>(m_FramesMixed) / Rate;
}

void Mixer::Mix(float* output, int frames) {
    std::lock_guard lock(m_Mutex);
    m_FramesMixed += frames;
    // 600 frames, for example, become blocks of 256, 256 and 88.
    for (int done = 0; done < frames; done += BlockSize)
        MixBlock(output + done * 2, std::min(BlockSize, frames - done));
}

void Mixer::MixBlock(float* output, int frames) {
    std::fill_n(output, frames * 2, 0.0f);
    if (m_Voices.empty()) {
        for (Bus& bus : m_Buses) bus.AdvanceSilently(frames);
        return;
    }
    for (Bus& bus : m_Buses) {
        std::fill_n(bus.samples.begin(), frames * 2, 0.0f);
        // A filter that has not yet settled at 0 must still sound after the last voice. MixVoice()
        // clears the flag when it adds samples.
        bus.isSilent = bus.low[0] == 0.0f && bus.low[1] == 0.0f;
    }
    for (Voice& voice : m_Voices) {
        const Bus& bus = m_Buses[static_cast<size_t>(voice.bus)];
        // A skipped voice keeps its position, delay and fade, and later goes on from there.
        if (voice.ClipsLeft() > 0 && (!bus.isPaused || bus.volume.value > 0.0f)) MixVoice(voice, frames);
    }
    for (Bus& bus : m_Buses) MixBus(bus, output, frames);
    Limit(output, frames);
}

// Writes the next frames of the clip at the voice's pitch, as two channels. Returns false when the clip has
// ended.
bool Mixer::ReadClip(Voice& voice, float* samples, int frames) {
    const SoundClip& clip = *voice.clips[voice.endedClips];
    const auto length = static_cast<int64_t>(clip.FrameCount());
    // The pitch is constant within a block. A negative one counts as 0, so a clip never runs
    // backwards.
    const double step = std::max(voice.pitch.Advance(frames), 0.0f);
    for (int i = 0; i < frames && !clip.samples.empty(); i++) {
        const double position = voice.position + step * i;
        samples[i * 2] = SampleAt(clip, length, position, 0);
        samples[i * 2 + 1] = clip.channels > 1 ? SampleAt(clip, length, position, 1) : samples[i * 2];
    }
    // Also moves on in a clip without samples, which is how silence takes its time. The end is
    // only noticed here, after a whole block, so a following clip starts with the next block.
    voice.position += step * frames;
    if (clip.isLoop && length > 0) voice.position = std::fmod(voice.position, static_cast<double>(length));
    return voice.position < static_cast<double>(length);
}

// Moves each channel evenly from its volume at the end of the last block to the new one, which the
// last frame reaches exactly. `pan` must stay from -1 to 1, or a square root would get a negative
// number. In the middle both factors are 1; at the far right they are 0 and about 1.41.
void Mixer::ApplyLoudness(Voice& voice, float* samples, int frames) {
    // At very low pitch, the clip almost stands still and would only be heard as cracks. So the volume falls
    // to 0 with the last twentieth of the pitch.
    const float motion = Clamp01(voice.pitch.value * 20.0f);
    const float loudness = voice.volume * voice.nearness * motion * voice.fade.value;
    // With square roots, a sound is equally loud from every direction.
    const float left = loudness * std::sqrt(1.0f - voice.pan), right = loudness * std::sqrt(1.0f + voice.pan);
    if (voice.left < 0.0f) {
        voice.left = left;
        voice.right = right;
    }
    for (int i = 0; i < frames; i++) {
        const float fraction = static_cast<float>(i + 1) / static_cast<float>(frames);
        samples[i * 2] *= LerpUnclamped(voice.left, left, fraction);
        samples[i * 2 + 1] *= LerpUnclamped(voice.right, right, fraction);
    }
    voice.left = left;
    voice.right = right;
}

// Adds the voice's next frames to its bus.
void Mixer::MixVoice(Voice& voice, int frames) {
    // The delay can end inside a block. With 300 frames to wait, the first block uses up 256, and
    // in the second the clip starts at frame 44.
    const int start = static_cast<int>(std::min<int64_t>(voice.framesUntilStart, frames));
    voice.framesUntilStart -= start;
    const SoundClip& clip = *voice.clips[voice.endedClips];
    if (start == frames || !clip.isReady) {
        // Nothing can be heard of the voice at this moment, so it ends without waiting for the
        // fade.
        if (voice.isEnding) voice.endedClips = voice.clips.size();
        return;
    }
    float samples[BlockSize * 2] = {};
    const int count = frames - start;
    const bool goesOn = ReadClip(voice, samples, count);
    // Comes before ApplyLoudness(), which needs the fade's value at the end of this block as its
    // goal.
    voice.fade.Advance(frames);
    if (!clip.samples.empty()) {
        ApplyLoudness(voice, samples, count);
        if (voice.effect) voice.effect->Process(samples, count, 2);
        Bus& bus = m_Buses[static_cast<size_t>(voice.bus)];
        for (int i = 0; i < count * 2; i++) bus.samples[static_cast<size_t>(start * 2 + i)] += samples[i];
        bus.isSilent = false;
    }
    if (!goesOn) {
        voice.endedClips++;
        voice.position = 0.0;
    }
    if (voice.isEnding && voice.fade.framesLeft == 0) voice.endedClips = voice.clips.size();
    // Also marks a voice that simply ran out of clips, so that Start() doesn't append to it before
    // it is removed.
    voice.isEnding |= voice.ClipsLeft() == 0;
}

void Mixer::MixBus(Bus& bus, float* output, int frames) {
    if (bus.isSilent) return bus.AdvanceSilently(frames);
    const float before = bus.volume.value, after = bus.volume.Advance(frames);
    // At a cutoff of 1000 hertz, the share below is 1 - e^-0.131, or about 0.12. At 1, samples
    // pass unchanged.
    const float cutoff = bus.cutoff.Advance(frames);
    // The low-pass filter moves by this share towards each new sample.
    const float follow = cutoff >= MaxCutoff ? 1.0f : 1.0f - Exp(-2.0f * Pi * cutoff / Rate);
    for (int i = 0; i < frames * 2; i++) {
        float& low = bus.low[i & 1];
        low += (bus.samples[static_cast<size_t>(i)] - low) * follow;
        output[i] +=
            low * LerpUnclamped(before, after, static_cast<float>(i / 2 + 1) / static_cast<float>(frames));
    }
}

// Keeps the output below 1. The volume is lowered at once where the sum would be too loud, and comes back
// within half a second.
void Mixer::Limit(float* output, int frames) {
    constexpr float MaxPeak = 0.98f, Recovery = 2.0f / Rate;
    for (int i = 0; i < frames; i++) {
        // The louder channel decides for both, which keeps the balance between left and right. A
        // peak of 1.96 sets the factor to 0.98 / 1.96 = 0.5.
        const float peak = std::max(std::fabs(output[i * 2]), std::fabs(output[i * 2 + 1]));
        m_Limit = std::min(m_Limit + Recovery, 1.0f);
        if (peak * m_Limit > MaxPeak) m_Limit = MaxPeak / peak;
        output[i * 2] *= m_Limit;
        output[i * 2 + 1] *= m_Limit;
    }
}

}  // namespace engine
