#pragma once

// How much work goes into a picture.
namespace engine::Quality {

// A level sets the number of samples; the last one is the finest.
inline constexpr int LevelCount = 3;
void SetLevel(int level);

int AntiAliasing();  // samples in each pixel: 0, 2 or 4
void SetAntiAliasing(int samples);

// Nothing casts shadows yet. The game's states already say when they want some.
inline void SetShadows(bool) {}

void SetVerticalSyncCount(int count);  // 0: pictures don't wait for the screen

}  // namespace engine::Quality
