#pragma once

// What the machine that the game runs on can do.
namespace engine::Device {

int MemoryMegabytes();
int RefreshRate();  // pictures a second; 60 until a window knows better

void SetMemoryMegabytes(int megabytes);  // for tests
void SetRefreshRate(int rate);

}  // namespace engine::Device
