/*
 * Passes scene names to SceneLoading, either to replace what is loaded or to add to it, and keeps
 * the operation of a background replacement so that a second one is refused while it runs.
 */
#include "game/GameLoad.h"

#include "engine/core/Log.h"
#include "engine/scene/SceneLoading.h"

using engine::SceneMode;

void GameLoad::LoadScene(const std::string& name) {
    engine::SceneLoading::Load(name, SceneMode::Replace);
}

void GameLoad::LoadSceneAdditive(const std::string& name) {
    engine::SceneLoading::Load(name, SceneMode::Add);
}

void GameLoad::LoadSceneAsync(const std::string& name) {
    if (LoadSceneAsyncInProgress())
        return engine::LogWarning("Tried to load " + name + " but load already in progress");
    m_LoadSceneAsyncOperation = engine::SceneLoading::LoadInBackground(name, SceneMode::Replace);
}

bool GameLoad::LoadSceneAsyncInProgress() {
    // No operation yet counts as not in progress. Additive loads aren't stored, so they don't
    // count either.
    return m_LoadSceneAsyncOperation && !m_LoadSceneAsyncOperation->isDone;
}

void GameLoad::LoadSceneAdditiveAsync(const std::string& name) {
    engine::SceneLoading::LoadInBackground(name, SceneMode::Add);
}

void GameLoad::UnloadSceneAsync(const std::string& name) {
    engine::SceneLoading::Unload(name);
}
