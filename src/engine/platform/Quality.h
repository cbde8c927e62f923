#pragma once

// How much work goes into a picture.
namespace engine::Quality {

// A level sets the number of samples; the last one is the finest.
inline constexpr int LevelCount = 3;
int Level();
void SetLevel(int level);

int AntiAliasing();  // samples in each pixel: 0, 2 or 4
void SetAntiAliasing(int samples);

// Only remembered: no drawing depends on it yet.
bool HasShadows();
void SetShadows(bool on);

void SetVerticalSyncCount(int count);  // 0: pictures don't wait for the screen

}  // namespace engine::Quality
