/*
 * Three clocks run on in BeginFrame(): game time, the same without the scale, and real time. After
 * it, TakeFixedStep(), called until it returns false, lets a fourth clock catch up with game time
 * in equal steps. Both refresh the stored fraction, and the getters only read the shared state,
 * which has no lock.
 */
#include "engine/core/Time.h"

#include <algorithm>
#include <chrono>

#include "engine/core/DateText.h"

namespace engine::Time {
namespace {

struct State {
    double now = 0.0;
    double unscaledNow = 0.0;
    double realNow = 0.0;
    double fixedNow = 0.0;
    float fractionOfFixedStep = 0.0f;  // stored, because every edge of a bridge needs it when it is drawn
    float frameTime = 0.0f;
    float unscaledFrameTime = 0.0f;
    float realFrameTime = 0.0f;
    float scale = 1.0f;
    float maxFrameTime = 0.1f;
    int64_t frameCount = 0;
};

State state;

void UpdateFraction() {
    // While several steps are due, the quotient is above 1: 0.05 s behind gives 3. It can also
    // fall just below 0, because TakeFixedStep() may run ahead by its tolerance.
    const double fraction = (state.now - state.fixedNow) / FixedStep;
    state.fractionOfFixedStep = static_cast<float>(std::clamp(fraction, 0.0, 1.0));
}

}  // namespace

float Now() {
    return static_cast<float>(state.now);
}
float FrameTime() {
    return state.frameTime;
}
float UnscaledNow() {
    return static_cast<float>(state.unscaledNow);
}
float UnscaledFrameTime() {
    return state.unscaledFrameTime;
}
float RealNow() {
    return static_cast<float>(state.realNow);
}
float RealFrameTime() {
    return state.realFrameTime;
}
float FixedNow() {
    return static_cast<float>(state.fixedNow);
}
int64_t FrameCount() {
    return state.frameCount;
}
float Scale() {
    return state.scale;
}
void SetScale(float scale) {
    state.scale = std::max(scale, 0.0f);
}
void SetMaxFrameTime(float seconds) {
    state.maxFrameTime = seconds;
}

double SinceStart() {
    using Clock = std::chrono::steady_clock;
    // Set by the first call, which therefore returns almost 0.
    static const Clock::time_point start = Clock::now();
    return std::chrono::duration<double>(Clock::now() - start).count();
}

float FractionOfFixedStep() {
    return state.fractionOfFixedStep;
}

int64_t UtcTicks() {
    using Ticks = std::chrono::duration<int64_t, std::ratio<1, TicksPerSecond>>;
    const auto sinceEpoch = std::chrono::system_clock::now().time_since_epoch();
    return TicksAt1970 + std::chrono::duration_cast<Ticks>(sinceEpoch).count();
}

int64_t LocalTicks() {
    return UtcToLocalTicks(UtcTicks());
}

void BeginFrame(double realSeconds) {
    // With a limit of 0.1 and a scale of 0.5, a frame of 0.25 s adds 0.1 to unscaled time, 0.05 to
    // game time and 0.25 to real time.
    state.unscaledFrameTime = static_cast<float>(std::clamp<double>(realSeconds, 0.0, state.maxFrameTime));
    state.frameTime = state.unscaledFrameTime * state.scale;
    state.unscaledNow += state.unscaledFrameTime;
    state.realFrameTime = static_cast<float>(realSeconds);
    state.realNow += state.realFrameTime;
    state.now += state.frameTime;
    state.frameCount++;
    UpdateFraction();
}

bool TakeFixedStep() {
    // Without the tolerance of a microsecond, a screen with 60 frames per second wouldn't always get one step
    // in each frame.
    if (state.scale <= 0.0f || state.now - state.fixedNow < FixedStep - 1e-6) return false;
    // Adds one step instead of jumping to game time, so the remainder counts for later frames.
    state.fixedNow += FixedStep;
    UpdateFraction();
    return true;
}

// Also brings back the default scale and frame limit.
void Reset() {
    state = {};
}

}  // namespace engine::Time
