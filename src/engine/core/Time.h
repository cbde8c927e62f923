#pragma once

#include <cstdint>

// The clocks of the frame loop. All of them stand still while a frame runs.
namespace engine::Time {

inline constexpr float FixedStep = 1.0f / 60.0f;  // every tuned value depends on it

float Now();        // game time in seconds: follows the time scale
float FrameTime();  // its share of this frame
float UnscaledNow();
float UnscaledFrameTime();
// Counts long frames in full: whether two clicks are one double click is for the player's hand to say.
float HandNow();
float HandFrameTime();
double SinceStart();  // real seconds since the program started
float FixedNow();     // game time at the end of the last fixed step
// How far game time has come from the last fixed step to the next, 0 to 1: for drawing between two steps.
float FractionOfFixedStep();
int64_t FrameCount();

float Scale();
void SetScale(float scale);  // 0: no fixed steps, all else goes on
// A frame counts for no more than this, so that a slow device slows the game down instead of piling up steps.
void SetLongestFrame(float seconds);

int64_t UtcTicks();    // 100 ns since the start of year 1
int64_t LocalTicks();  // the same on the wall clock of this place

// For the frame loop alone.
void BeginFrame(double realSeconds);
bool TakeFixedStep();  // true once for each step that is due
void Reset();

}  // namespace engine::Time
