#pragma once

// What the machine that the game runs on can do.
namespace engine::Device {

int MemoryMegabytes();
int RefreshRate();  // pictures a second; 60 without a window

void SetMemoryMegabytes(int megabytes);  // for tests
void SetRefreshRate(int rate);

}  // namespace engine::Device
