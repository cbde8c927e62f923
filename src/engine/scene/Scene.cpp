#include "engine/scene/Scene.h"

#include <algorithm>

#include "engine/content/Content.h"
#include "engine/content/TreeBuilder.h"
#include "engine/scene/ComponentLifecycle.h"

namespace engine {
namespace {

// Objects and components for which Destroy() was called, in the order of the calls. They are destroyed at the
// end of the frame. In each entry, one of the two is null.
struct QueuedDestroy {
    Ref<SceneObject> object;
    Ref<Component> component;
};

std::vector<QueuedDestroy>& QueuedDestroys() {
    static std::vector<QueuedDestroy> queue;
    return queue;
}

}  // namespace

// Scenes are never freed, because other objects may still use them while the program ends.
Scene& Scene::Current() {
    static Scene& scene = *new Scene(false);
    return scene;
}

Scene& Scene::Persistent() {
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
    for (Scene* scene : {&Current(), &Persistent(), &Templates()}) scene->DestroyAll();
    Current().m_Name.clear();
    QueuedDestroys().clear();
    ClearTemplates();
    FreeDestroyed();
}

void Scene::DestroyAll() {
    // If a Destroyed() call of a root object has led here, that object is skipped. It is removed when the
    // call returns.
    const auto canDestroy = [](const SceneObject* root) { return !root->m_IsBeingDestroyed; };
    for (;;) {
        const auto root = std::ranges::find_if(m_Roots, canDestroy);
        if (root == m_Roots.end()) return;
        (*root)->DestroyNow();
    }
}

SceneObject* Scene::FindObject(std::string_view path) {
    for (const Scene* scene : {&Current(), &Persistent()})
        if (SceneObject* found = SceneObject::FindAmong(scene->m_Roots, path)) return found;
    return nullptr;
}

void Scene::QueueDestroy(SceneObject& object) {
    QueuedDestroys().push_back({&object, nullptr});
}
void Scene::QueueDestroy(Component& component) {
    QueuedDestroys().push_back({nullptr, &component});
}

void RunFixedUpdates() {
    ComponentLifecycle::StartPending();
    UpdateList::FixedUpdates().Run();
}

void RunUpdates() {
    ComponentLifecycle::StartPending();
    UpdateList::Updates().Run();
}

void RunLateUpdates() {
    UpdateList::LateUpdates().Run();
}

void DestroyQueued() {
    // The objects' Destroyed() calls may add further ones to the list, which are destroyed in the same loop.
    for (size_t i = 0; i < QueuedDestroys().size(); i++) {
        const QueuedDestroy next = QueuedDestroys()[i];
        if (next.object) next.object->DestroyNow();
        if (next.component) next.component->DestroyNow();
    }
    QueuedDestroys().clear();
    FreeDestroyed();
}

}  // namespace engine
