#pragma once

// Settings that trade the quality of the picture for speed.
namespace engine::Quality {

// The levels go from 0 (fastest) to LevelCount - 1 (best). They set the antialiasing.
inline constexpr int LevelCount = 3;
void SetLevel(int level);

int AntiAliasing();  // samples for each pixel: 0, 2 or 4
void SetAntiAliasing(int samples);

// Has no effect yet, because nothing casts shadows. The game already calls it where shadows should be on or
// off.
inline void SetShadows(bool) {}

void SetVerticalSyncCount(int count);  // 0 means that frames don't wait for the screen

}  // namespace engine::Quality
