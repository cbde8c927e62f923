#pragma once

#include <memory>
#include <string>

// From the scene to a picture. All drawing goes into one off-screen picture of the screen's size: the cameras
// in their order, then what is painted over the finished world.
namespace engine {

class Painter;
struct Rect;
class Texture;

// The drawing of one turn of the frame loop. Without a window it only makes the calls that cameras make
// before and after their images; pictures are then drawn when somebody asks for one.
void DrawFrame();

// The current state as the player would see it. Needs no window; none, or false, without a graphics device.
std::shared_ptr<Texture> TakePicture();
std::shared_ptr<Texture> TakePictureOfWorld();  // the cameras' part alone, without the interface
bool SavePicture(const std::string& path);

// For who owns a window: its OpenGL ES 3 context is current on this thread, and stays. From here on every
// frame is drawn. Call it before the first frame.
void DrawInWindow();
bool HasWindow();
// For a frame that has enough to do already: the window shows the last picture once more.
void LeavePictureToNextFrame();
// Copies the last drawn frame to the window's own picture; swapping buffers is the caller's part. False when
// it was shown before.
bool ShowFrame(const Rect& place);  // in pixels of the window, which is black around it
// Before the context goes. Nothing can be drawn from here on.
void LeaveWindow();

// Who paints over the finished world, lower orders first: the interface is one of them.
void AddPainting(int order, void (*paint)(Painter& painter));

}  // namespace engine
