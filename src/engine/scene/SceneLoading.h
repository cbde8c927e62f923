#pragma once

#include <memory>
#include <string>

namespace engine {

enum class SceneMode { Replace, Add };  // what becomes of the scenes that are open

// A scene on its way in.
struct SceneLoad {
    static constexpr float Ready = 0.9f;  // all is read, and only the activation is left

    float progress = 0.0f;
    bool mayActivate = true;
    bool isDone = false;
};

// The scenes of content/scenes, at once or over several frames.
namespace SceneLoading {

bool Load(const std::string& sceneName, SceneMode mode);
// Reads a piece in each frame, so that the open scene stays alive meanwhile.
std::shared_ptr<SceneLoad> LoadInBackground(const std::string& sceneName, SceneMode mode);
// The objects that the scene brought go at the end of the frame, but for those kept across scenes.
void Unload(const std::string& sceneName);

void Update();  // for the frame loop

}  // namespace SceneLoading
}  // namespace engine
