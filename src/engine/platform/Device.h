#pragma once

// What the machine that the game runs on can do.
namespace engine::Device {

bool IsPhone();  // or a tablet: it lives on a battery
int MemoryMegabytes();
// Of the picture. A screen that doesn't tell counts as the smallest that phones or tablets of its shape have.
float PixelsPerMillimeter();
int RefreshRate();  // pictures a second; 60 without a window

// For tests.
void SetPhone(bool isPhone);
void SetMemoryMegabytes(int megabytes);
void SetPixelsPerMillimeter(float density);
void SetRefreshRate(int rate);

}  // namespace engine::Device
