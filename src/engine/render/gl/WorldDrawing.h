#pragma once

namespace engine {

class Camera;
class RenderTarget;

// Draws everything that a camera sees into the picture, then applies its PostProcessing.
void DrawCamera(const Camera& camera, RenderTarget& picture);
// Compiles one of the shader programs that no picture has needed yet, if the world has been drawn at all.
void CompileNextProgram();
// Draws into the camera's own target, whose pixels can then be read. Returns false if there is no graphics
// device.
bool DrawToTarget(const Camera& camera);

}  // namespace engine
