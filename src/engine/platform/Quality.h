#pragma once

// How much work goes into a picture.
namespace engine::Quality {

// A level sets the number of samples; the last one is the finest.
inline constexpr int LevelCount = 3;
int Level();
void SetLevel(int level);

int AntiAliasing();  // samples in each pixel: 0, 2 or 4
void SetAntiAliasing(int samples);

// For the things that bring a shadow of their own.
bool HasShadows();
void SetShadows(bool on);

void SetVerticalSyncCount(int count);  // 0: pictures don't wait for the screen

}  // namespace engine::Quality
