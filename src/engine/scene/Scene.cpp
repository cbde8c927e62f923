#include "engine/scene/Scene.h"

#include <algorithm>

#include "engine/content/Content.h"
#include "engine/content/TreeBuilder.h"
#include "engine/scene/LifeCalls.h"

namespace engine {
namespace {

// Objects and components for which Destroy() was called, in the order of the calls. They are destroyed at the
// end of the frame. In each entry, one of the two is null.
struct Doomed {
    Ref<SceneObject> object;
    Ref<Component> component;
};

std::vector<Doomed>& TheDoomed() {
    static std::vector<Doomed> doomed;
    return doomed;
}

}  // namespace

// Scenes are never freed, because other objects may still use them while the program ends.
Scene& Scene::Current() {
    static Scene& scene = *new Scene(false);
    return scene;
}

Scene& Scene::Lasting() {
    static Scene& scene = *new Scene(false);
    return scene;
}

Scene& Scene::Templates() {
    static Scene& scene = *new Scene(true);
    return scene;
}

std::string Scene::Path() const {
    return m_Name.empty() ? "" : "scenes/" + m_Name;
}

bool Scene::Load(const std::string& sceneName) {
    Current().DestroyAll();
    Current().m_Name = sceneName;
    return TreeBuilder::FillScene(Current(), "scenes/" + sceneName);
}

void Scene::Clear() {
    for (Scene* scene : {&Current(), &Lasting(), &Templates()}) scene->DestroyAll();
    Current().m_Name.clear();
    TheDoomed().clear();
    ForgetTemplates();
    FreeBuried();
}

void Scene::DestroyAll() {
    // If a Destroyed() call of a root object has led here, that object is skipped. It is removed when the
    // call returns.
    const auto canGo = [](const SceneObject* root) { return !root->m_IsBeingDestroyed; };
    for (;;) {
        const auto root = std::ranges::find_if(m_Roots, canGo);
        if (root == m_Roots.end()) return;
        (*root)->DestroyNow();
    }
}

SceneObject* Scene::FindObject(std::string_view path) {
    for (const Scene* scene : {&Current(), &Lasting()})
        if (SceneObject* found = SceneObject::FindAmong(scene->m_Roots, path)) return found;
    return nullptr;
}

void Scene::Doom(SceneObject& object) {
    TheDoomed().push_back({&object, nullptr});
}
void Scene::Doom(Component& component) {
    TheDoomed().push_back({nullptr, &component});
}

void RunFixedUpdates() {
    LifeCalls::StartPending();
    UpdateList::FixedUpdates().Run();
}

void RunUpdates() {
    LifeCalls::StartPending();
    UpdateList::Updates().Run();
}

void RunLateUpdates() {
    UpdateList::LateUpdates().Run();
}

void DestroyDoomed() {
    // The objects' Destroyed() calls may add further ones to the list, which are destroyed in the same loop.
    for (size_t i = 0; i < TheDoomed().size(); i++) {
        const Doomed doomed = TheDoomed()[i];
        if (doomed.object) doomed.object->DestroyNow();
        if (doomed.component) doomed.component->DestroyNow();
    }
    TheDoomed().clear();
    FreeBuried();
}

}  // namespace engine
