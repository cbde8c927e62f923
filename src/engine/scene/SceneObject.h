#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Cast.h"
#include "engine/scene/Component.h"
#include "engine/scene/Transform.h"

namespace engine {

class CopyMap;
class Scene;

// An argument for GetBelow, GetAllBelow and VisitBelow, which otherwise skip objects that are not active.
inline constexpr bool InactiveToo = true;

// A named object in the tree of a scene. It has a position, rotation and scale, components that give it its
// abilities, and ordered children.
class SceneObject : public Entity {
  public:
    // Creates an object in the current scene, at the top or as the last child of `parent`.
    static SceneObject& Make(std::string_view name, SceneObject* parent = nullptr);
    // Copies an object with everything below it. References between objects of the tree lead to the copies.
    // Copy() keeps the local position, rotation and scale. The copy becomes active if its parent is.
    static SceneObject& Copy(const SceneObject& original, SceneObject* parent = nullptr);
    static SceneObject& CopyAt(const SceneObject& original, Vector3 position, Quaternion rotation = {},
                               SceneObject* parent = nullptr);

    std::string name;
    std::string tag;
    int layer = 0;  // 0 to 31
    Transform transform{*this};

    bool IsActive() const { return m_IsActive; }              // the object's own switch
    bool IsActiveInTree() const { return m_IsActiveInTree; }  // also requires that all parents are active
    void SetActive(bool active);
    void SetLayerOfTree(int newLayer);

    SceneObject* Parent() const { return m_Parent; }
    const std::vector<SceneObject*>& Children() const { return m_Children; }
    enum class KeepPose { InWorld, InParent };
    void SetParent(SceneObject* parent, KeepPose keep = KeepPose::InWorld);
    size_t SiblingIndex() const;
    void SetSiblingIndex(size_t index);  // beyond the end means last
    bool IsBelow(const SceneObject& other) const;
    Scene& GetScene() const { return *m_Scene; }

    // FindChild takes a path of names that starts at the children, such as "Body/Wheel". FindBelow returns
    // the first object of that name anywhere below, depth first.
    SceneObject* FindChild(std::string_view path) const;
    SceneObject* FindBelow(std::string_view searchedName) const;

    // `setup` runs on the new component before its Created() is called.
    template <class T, class Setup>
    T& Add(Setup setup) {
        T* component = Component::New<T>();
        setup(*component);
        Attach(*component, T::StaticType());
        return *component;
    }
    template <class T>
    T& Add() {
        return Add<T>([](T&) {});
    }
    Component& Add(const TypeInfo& type);

    const std::vector<Component*>& Components() const { return m_Components; }
    // T may also be an interface or a base class. These functions return the first match, or null.
    template <class T>
    T* Get() const {
        for (Component* component : m_Components)
            if (T* found = Cast<T>(component)) return found;
        return nullptr;
    }
    template <class T>
    T* GetInParents() const {  // includes this object
        for (const SceneObject* object = this; object; object = object->m_Parent)
            if (T* found = object->Get<T>()) return found;
        return nullptr;
    }
    template <class T>
    T* GetBelow(bool inactiveToo = false) const {  // includes this object, depth first
        if (!inactiveToo && !m_IsActiveInTree) return nullptr;
        if (T* found = Get<T>()) return found;
        for (const SceneObject* child : m_Children)
            if (T* found = child->GetBelow<T>(inactiveToo)) return found;
        return nullptr;
    }
    template <class T>
    std::vector<T*> GetAllBelow(bool inactiveToo = false) const {  // includes this object, depth first
        std::vector<T*> found;
        VisitBelow<T>([&](T& match) { found.push_back(&match); }, inactiveToo);
        return found;
    }
    // Like GetAllBelow, but without making a list. `visit` must not change the tree.
    template <class T, class Visitor>
    void VisitBelow(const Visitor& visit, bool inactiveToo = false) const {
        if (!inactiveToo && !m_IsActiveInTree) return;
        for (Component* component : m_Components)
            if (T* match = Cast<T>(component)) visit(*match);
        for (const SceneObject* child : m_Children) child->VisitBelow<T>(visit, inactiveToo);
    }

    // Destroys the object and everything below it at the end of the frame. Until then nothing changes, and
    // further calls do nothing.
    void Destroy();
    void DestroyNow();
    void Discard();  // deactivates the object at once and destroys it at the end of the frame
    bool IsDestroyed() const { return m_IsDestroyQueued || !IsAlive(); }

    // Keeps the object when another scene is loaded. Works only for objects at the top of the tree.
    void KeepAcrossScenes();

  private:
    friend class Scene;
    friend class ComponentLifecycle;
    friend class Component;
    friend class TreeBuilder;

    explicit SceneObject(Scene& scene) : m_Scene(&scene) {}
    // MakeInactive, CopyInactive and CopyWithFields create objects that aren't active yet.
    static SceneObject& MakeInactive(std::string_view name, Scene& scene, SceneObject* parent);
    static SceneObject& CopyInactive(const SceneObject& original, Scene& scene, SceneObject* parent,
                                     CopyMap& copies);
    static SceneObject& CopyWithFields(const SceneObject& original, Scene& scene, SceneObject* parent);
    void AddInactive(Component& component, const TypeInfo& type);
    void Attach(Component& component, const TypeInfo& type);
    static SceneObject* FindAmong(const std::vector<SceneObject*>& objects, std::string_view path);
    std::vector<SceneObject*>& Siblings() const;
    void MoveToScene(Scene& scene);
    void Detach();

    Scene* m_Scene;
    SceneObject* m_Parent = nullptr;
    std::vector<SceneObject*> m_Children;
    std::vector<Component*> m_Components;
    bool m_IsActive = true;
    bool m_IsActiveInTree = false;
    bool m_IsIncomplete = false;     // a panel whose content file lacks a widget; it never becomes active
    bool m_IsDestroyQueued = false;  // Destroy() was called, or DestroyNow() is running
    bool m_IsBeingDestroyed = false;
};

}  // namespace engine
