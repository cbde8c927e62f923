#pragma once

#include <memory>
#include <string>

#include "engine/core/FileResult.h"

// Draws the scene: what the cameras see, in their order, and over that the functions of AddOverlay().
namespace engine {

class Painter;
struct Rect;
class Texture;

// Draws a frame. Without a window, it only calls the cameras' callbacks, because pictures are then drawn on
// request.
void DrawFrame();

// Draws the current state and returns it as the player would see it. This needs no window. Returns null or
// false if there is no graphics device.
std::shared_ptr<Texture> TakeScreenshot();
// Like TakeScreenshot(), but without the interface and everything else from AddOverlay().
std::shared_ptr<Texture> TakeScreenshotOfWorld();
FileResult SaveScreenshot(const std::string& path);

// Called by the owner of a window before the first frame. From then on, every frame is drawn. The window's
// OpenGL ES 3 context must be current on this thread, and stay so. `getRect` tells where in the window
// the picture goes, in its pixels; the rest becomes black. Fills the window with a color.
void AttachToWindow(Rect (*getRect)() = nullptr);
bool HasWindow();
// Skips the picture of the current frame, so that a frame with much other work isn't late. The window keeps
// showing the previous one.
void SkipDrawingThisFrame();
// The same for a new level. The next frame then draws only the world and doesn't show it, which sends the new
// meshes and textures to the graphics device. The interface follows in the frame after that, with the first
// picture to be shown.
void WarmUpNewWorld();
// The next pictures of the world fade in over the one in the window. For a moment when the same place
// suddenly looks different.
void FadeFromLastFrame();
// Whether the last frame has drawn into the window, whose owner then swaps its buffers.
bool HasNewFrame();
// Call this before the window's context is destroyed. Afterwards, nothing can be drawn.
void DetachFromWindow();

// Adds a function that paints over the finished world, such as the interface. Lower orders come first.
void AddOverlay(int order, void (*paint)(Painter& painter));

}  // namespace engine
