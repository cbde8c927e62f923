#pragma once

#include <memory>
#include <string>

namespace engine {

enum class SceneMode { Replace, Add };  // whether the objects of the current scene go or stay

// The progress of a scene that is loaded in the background.
struct SceneLoad {
    static constexpr float Ready = 0.9f;  // all files are read, only the objects have to be created

    float progress = 0.0f;
    // Set this to false to let the scene wait at Ready.
    bool mayActivate = true;
    bool isDone = false;
};

// Loads scenes from content/scenes/, at once or over several frames.
namespace SceneLoading {

bool Load(const std::string& sceneName, SceneMode mode);
// Reads one template in each frame, so that the game goes on meanwhile.
std::shared_ptr<SceneLoad> LoadInBackground(const std::string& sceneName, SceneMode mode);
// Destroys the objects that came with the scene at the end of the frame, except for those kept across scenes.
void Unload(const std::string& sceneName);

void Update();  // called by the frame loop

}  // namespace SceneLoading
}  // namespace engine
