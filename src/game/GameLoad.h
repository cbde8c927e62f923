#pragma once

#include <memory>
#include <string>

namespace engine {
struct SceneLoad;
}

// Loads and unloads scenes by their names. The game doesn't use this at present: Boot loads the main scene by
// itself.
class GameLoad {
  public:
    static inline std::shared_ptr<engine::SceneLoad> m_LoadSceneAsyncOperation;

    static void LoadScene(const std::string& name);
    static void LoadSceneAdditive(const std::string& name);
    static void LoadSceneAsync(const std::string& name);  // only one at a time
    static bool LoadSceneAsyncInProgress();
    static void LoadSceneAdditiveAsync(const std::string& name);
    static void UnloadSceneAsync(const std::string& name);
};
