/*
 * Loads scenes either at once or spread over several frames. LoadInBackground() collects the
 * templates that a scene's JSON names and queues an entry. Update() reads one template for each
 * entry or, once all are read and activation is allowed, creates the objects through the same
 * Load() that direct callers use. Load() notes the root objects that came with a scene, so that
 * Unload() can find them by its name.
 */
#include "engine/scene/SceneLoading.h"

#include <algorithm>
#include <map>
#include <vector>

#include "engine/content/Content.h"
#include "engine/content/TreeBuilder.h"
#include "engine/core/Json.h"
#include "engine/scene/Scene.h"

namespace engine::SceneLoading {
namespace {

struct BackgroundLoad {
    std::shared_ptr<SceneLoad> state;
    std::string sceneName;
    SceneMode mode;
    std::vector<std::string> templates;
    size_t numRead = 0;
};

std::vector<BackgroundLoad> backgroundLoads;
// The root objects that each scene has brought, for Unload().
std::multimap<std::string, Ref<SceneObject>> objectsOfScenes;

// Lists the templates that a scene uses. Reading them is most of the work of loading a scene.
void CollectTemplates(const Json& json, std::vector<std::string>& names) {
    // The walk covers nested items and members at any depth. A template that occurs twice is
    // listed twice and counts as two steps.
    const std::string& text = json.AsText();
    if (text.starts_with("templates/") || text.starts_with("panels/")) names.push_back(text);
    for (const Json& item : json.Items()) CollectTemplates(item, names);
    for (const Json::Member& member : json.Members()) CollectTemplates(member.second, names);
}

void Advance(BackgroundLoad& load) {
    SceneLoad& state = *load.state;
    if (state.progress < SceneLoad::Ready) {
        if (load.numRead < load.templates.size()) LoadTemplate(load.templates[load.numRead++]);
        const bool isRead = load.numRead == load.templates.size();
        // With four templates, the first step gives 0.9 * 1/4 = 0.225 and the fourth 0.9. Without
        // templates, the first step gives 0.9 at once, and 0/0 is never computed.
        const float fraction =
            isRead ? 1.0f : static_cast<float>(load.numRead) / static_cast<float>(load.templates.size());
        state.progress = SceneLoad::Ready * fraction;
    } else if (state.mayActivate) {
        Load(load.sceneName, load.mode);
        state.progress = 1.0f;
        state.isDone = true;
    }
}

}  // namespace

bool Load(const std::string& sceneName, SceneMode mode) {
    std::erase_if(objectsOfScenes, [](const auto& entry) { return !entry.second; });
    Scene& scene = Scene::Current();
    // Roots that exist before loading are left out below, so that with SceneMode::Add they aren't
    // ascribed to the new scene.
    const std::vector<Ref<SceneObject>> before(scene.Roots().begin(), scene.Roots().end());
    const bool isLoaded = mode == SceneMode::Replace ? Scene::Load(sceneName)
                                                     : TreeBuilder::FillScene(scene, "scenes/" + sceneName);
    for (SceneObject* root : scene.Roots())
        if (std::find(before.begin(), before.end(), root) == before.end())
            objectsOfScenes.emplace(sceneName, root);
    return isLoaded;
}

std::shared_ptr<SceneLoad> LoadInBackground(const std::string& sceneName, SceneMode mode) {
    BackgroundLoad load{std::make_shared<SceneLoad>(), sceneName, mode, {}};
    CollectTemplates(LoadContentJson("scenes/" + sceneName), load.templates);
    return backgroundLoads.emplace_back(std::move(load)).state;
}

void Unload(const std::string& sceneName) {
    // KeepAcrossScenes() moves an object out of the current scene, so the scene check spares it.
    // Destroy() only queues the object, so the map stays unchanged during the loop.
    for (const auto& [name, object] : objectsOfScenes)
        if (name == sceneName && object && &object->GetScene() == &Scene::Current()) object->Destroy();
    objectsOfScenes.erase(sceneName);
}

void Update() {
    // A scene that is activated here may start to load another one, which changes the list.
    for (BackgroundLoad& load : std::exchange(backgroundLoads, {})) {
        Advance(load);
        // Loads that Advance() has started are already in the new list and take their first step
        // in the next Update().
        if (!load.state->isDone) backgroundLoads.push_back(std::move(load));
    }
}

}  // namespace engine::SceneLoading
