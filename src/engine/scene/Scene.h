#pragma once

#include <string>
#include <vector>

#include "engine/scene/SceneObject.h"

namespace engine {

// A tree of objects that is loaded and destroyed as a whole. There are three scenes: Current() takes new
// objects, Persistent() holds those that stay when another scene is loaded, and Templates() holds objects
// that are only copied and never active.
class Scene {
  public:
    static Scene& Current();
    static Scene& Persistent();
    static Scene& Templates();
    // Destroys all objects of the current scene at once and fills it from content/scenes/<name>.json. Returns
    // false and leaves the scene empty if there is no such file.
    static bool Load(const std::string& sceneName);
    static void Clear();  // destroys everything, also templates; for tests and the end of the program

    const std::string& Name() const { return m_Name; }  // empty for a scene that was built in code
    // The name of the scene's content file, such as "scenes/Boot".
    std::string Path() const;
    const std::vector<SceneObject*>& Roots() const { return m_Roots; }

    // Find and FindAll search the active objects of the current and the persistent scene, in the order of the
    // tree.
    template <class T>
    static T* Find() {
        for (Scene* scene : {&Current(), &Persistent()})
            for (const SceneObject* root : scene->m_Roots)
                if (T* found = root->GetBelow<T>()) return found;
        return nullptr;
    }
    template <class T>
    static std::vector<T*> FindAll() {
        std::vector<T*> found;
        for (Scene* scene : {&Current(), &Persistent()})
            for (const SceneObject* root : scene->m_Roots)
                root->VisitBelow<T>([&](T& match) { found.push_back(&match); });
        return found;
    }
    static SceneObject* FindObject(std::string_view path);  // "Root/Child/Grandchild"

  private:
    friend class SceneObject;
    friend class Component;
    friend class ComponentLifecycle;
    friend class TreeBuilder;
    static void QueueDestroy(SceneObject& object);
    static void QueueDestroy(Component& component);
    explicit Scene(bool isNeverActive) : m_IsNeverActive(isNeverActive) {}
    void DestroyAll();

    std::string m_Name;
    std::vector<SceneObject*> m_Roots;
    bool m_IsNeverActive;
};

// Called by the frame loop.
void RunFixedUpdates();
void RunUpdates();
void RunLateUpdates();
void DestroyQueued();  // at the end of the frame

}  // namespace engine
