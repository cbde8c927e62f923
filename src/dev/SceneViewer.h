#pragma once

#include <string>
#include <vector>

#include "engine/math/Vector2.h"

namespace engine {
class Camera;
}

// Functions that developer tools share. They work in a scene of their own and in a level of the game.
class SceneViewer {
  public:
    // The game's main camera, or else the first camera that is on. Null in a scene without a camera.
    static engine::Camera* MainCamera();
    static engine::Vector2 PointerInWorld();

    // Each tool is a template in content/templates/dev/tools.
    static std::vector<std::string> ToolNames();
    // Adds a tool to the running scene. From then on the scene's main camera shows debug lines.
    static void AddTool(const std::string& name);
};
