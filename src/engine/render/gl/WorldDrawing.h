#pragma once

namespace engine {

class Camera;
class FramePicture;

// Draws what a camera sees over what stands in the picture, and then its effect over all of it.
void DrawCamera(const Camera& camera, FramePicture& picture);
// The same into the camera's own target, whose pixels can then be read. False without a graphics device.
bool DrawToTarget(const Camera& camera);

}  // namespace engine
