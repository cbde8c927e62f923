#pragma once

#include <string>

// Draws what all cameras see, and the interface over it, into one off-screen picture of Screen's size.
namespace engine::Renderer {

// Does nothing without an open window (of either kind). The window shows the picture afterwards.
void DrawFrame();
// The last picture as a PNG file. False, with an error in the log, when there is none or the file can't be
// written.
bool SavePicture(const std::string& path);
// Frees everything on the graphics device, before the window closes.
void Stop();

}  // namespace engine::Renderer
