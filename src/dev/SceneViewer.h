#pragma once

#include <string>
#include <vector>

#include "engine/math/Vector2.h"

namespace engine {
class Camera;
}

// What the developer's tools share, in a scene of their own as well as over a level of the game.
class SceneViewer {
  public:
    // The game's, or else the first that is on. None in a scene without a camera.
    static engine::Camera* MainCamera();
    static engine::Vector2 PointerInWorld();

    // The tools are the templates of content/templates/dev/tools.
    static std::vector<std::string> ToolNames();
    // Into the running scene, whose main camera draws the debug lines from then on.
    static void AddTool(const std::string& name);
};
