#pragma once

#include <string>
#include <vector>

#include "engine/scene/SceneObject.h"

namespace engine {

// A tree of objects that comes and goes as a whole. One scene is the current one, where new objects go; what
// outlives it stands in a second one. Templates stand in a third, where life calls never run.
class Scene {
  public:
    static Scene& Current();
    static Scene& Lasting();
    static Scene& Templates();
    // Destroys all of the current scene's objects at once and fills it from content/scenes/<name>.json.
    // False when there is no such file; the scene is then empty.
    static bool Load(const std::string& sceneName);
    static void Clear();  // all scenes, templates too: for tests and the end of the program

    const std::string& Name() const { return m_Name; }  // empty for one that was built in code
    std::string Path() const;
    const std::vector<SceneObject*>& Roots() const { return m_Roots; }

    // Among all active objects, in the order of the tree.
    template <class T>
    static T* Find() {
        for (Scene* scene : {&Current(), &Lasting()})
            for (const SceneObject* root : scene->m_Roots)
                if (T* found = root->GetBelow<T>()) return found;
        return nullptr;
    }
    template <class T>
    static std::vector<T*> FindAll() {
        std::vector<T*> found;
        for (Scene* scene : {&Current(), &Lasting()})
            for (const SceneObject* root : scene->m_Roots)
                root->VisitBelow<T>([&](T& match) { found.push_back(&match); });
        return found;
    }
    static SceneObject* FindObject(std::string_view path);  // "Root/Child/Grandchild"

  private:
    friend class SceneObject;
    friend class Component;
    friend class LifeCalls;
    friend class TreeBuilder;
    static void Doom(SceneObject& object);
    static void Doom(Component& component);
    explicit Scene(bool asleep) : m_IsAsleep(asleep) {}
    void DestroyAll();

    std::string m_Name;
    std::vector<SceneObject*> m_Roots;
    bool m_IsAsleep;
};

// The calls that the frame loop makes to all components that are on.
void RunFixedUpdates();
void RunUpdates();
void RunLateUpdates();
void DestroyDoomed();  // the end of the frame

}  // namespace engine
