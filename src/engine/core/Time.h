#pragma once

#include <cstdint>

// The clocks of the game, in seconds. They change only at the start of a frame, FixedNow() with each fixed
// step. SinceStart(), UtcTicks() and LocalTicks() always give the real time.
namespace engine::Time {

inline constexpr float FixedStep = 1.0f / 60.0f;  // the physics and all its settings depend on this value

float Now();        // game time, which depends on Scale()
float FrameTime();  // game time that this frame takes
float UnscaledNow();
float UnscaledFrameTime();
// Real time that includes long frames completely; the other clocks shorten these. Use it for the player's
// actions, such as to recognize a double click.
float RealNow();
float RealFrameTime();
double SinceStart();  // real time since the program started
float FixedNow();     // game time at the end of the last fixed step
// How far game time is between the last fixed step and the next one, from 0 to 1. Moving things are drawn
// between their places in these two steps.
float FractionOfFixedStep();
int64_t FrameCount();

float Scale();
void SetScale(float scale);  // at 0 there are no fixed steps, but everything else continues
// A longer frame counts only as this long. So on a slow device the game gets slower, instead of having to
// catch up with more and more steps.
void SetMaxFrameTime(float seconds);

int64_t UtcTicks();    // in 100 ns since the start of year 1
int64_t LocalTicks();  // the same in local time

// Called by the frame loop.
void BeginFrame(double realSeconds);
bool TakeFixedStep();  // returns true once for each step that is due
void Reset();

}  // namespace engine::Time
