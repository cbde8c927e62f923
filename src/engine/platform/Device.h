#pragma once

// Properties of the machine on which the game runs.
namespace engine::Device {

bool IsPhone();  // also true for tablets
int MemoryMegabytes();
// Density of the picture. If the screen doesn't report it, the screen counts as that of the smallest phone or
// tablet with its shape.
float PixelsPerMillimeter();
int RefreshRate();  // frames per second that the screen shows; 60 without a window

// The system interrupts the program at the first use of each 4 KB that it gives out. So another thread uses
// as much as the game will need, and the allocator gets that and never returns it. Only blocks as large as a
// picture still come from the system each time, as it clears no more of them than is used.
void ReserveMemory();

// For tests, except for SetRefreshRate(), which the window calls, too.
void SetPhone(bool isPhone);
void SetMemoryMegabytes(int megabytes);
void SetPixelsPerMillimeter(float density);
void SetRefreshRate(int rate);

}  // namespace engine::Device
