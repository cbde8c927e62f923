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

// A named thing in the scene's tree: a pose, components that make it something, and ordered children.
class SceneObject : public Entity {
  public:
    // In the current scene, at its top or as the last child.
    static SceneObject& Make(std::string_view name, SceneObject* parent = nullptr);
    // A copy with all that is below, under the same name; references inside point to the copies. Made at the
    // template's own pose in the new parent, switched on when the parent is.
    static SceneObject& Copy(const SceneObject& original, SceneObject* parent = nullptr);
    static SceneObject& CopyAt(const SceneObject& original, Vector3 position, Quaternion rotation = {},
                               SceneObject* parent = nullptr);

    std::string name;
    std::string tag;
    int layer = 0;  // 0 to 31
    Transform transform{*this};

    bool IsActive() const { return m_IsActive; }              // its own switch
    bool IsActiveInTree() const { return m_IsActiveInTree; }  // and those of all parents
    void SetActive(bool active);
    void SetLayerOfTree(int newLayer);

    SceneObject* Parent() const { return m_Parent; }
    const std::vector<SceneObject*>& Children() const { return m_Children; }
    enum class KeepPose { InWorld, InParent };
    void SetParent(SceneObject* parent, KeepPose keep = KeepPose::InWorld);
    size_t PlaceAmongSiblings() const;
    void SetPlaceAmongSiblings(size_t place);  // cut to the last place
    bool IsBelow(const SceneObject& other) const;
    Scene& GetScene() const { return *m_Scene; }

    // By path of names from here ("Body/Wheel"), or the first of that name anywhere below, depth first.
    SceneObject* FindChild(std::string_view path) const;
    SceneObject* FindBelow(std::string_view searchedName) const;

    // `setup` runs on the new component before it is switched on.
    template <class T, class Setup>
    T& Add(Setup setup) {
        T* component = new T();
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
    // T may also be an interface or a base class. Each gives the first in order, or none.
    template <class T>
    T* Get() const {
        for (Component* component : m_Components)
            if (T* found = Cast<T>(component)) return found;
        return nullptr;
    }
    template <class T>
    T* GetInParents() const {  // starts here
        for (const SceneObject* object = this; object; object = object->m_Parent)
            if (T* found = object->Get<T>()) return found;
        return nullptr;
    }
    template <class T>
    T* GetBelow(bool inactiveToo = false) const {  // starts here, depth first
        if (!inactiveToo && !m_IsActiveInTree) return nullptr;
        if (T* found = Get<T>()) return found;
        for (const SceneObject* child : m_Children)
            if (T* found = child->GetBelow<T>(inactiveToo)) return found;
        return nullptr;
    }
    template <class T>
    std::vector<T*> GetAllBelow(bool inactiveToo = false) const {  // starts here, depth first
        std::vector<T*> found;
        VisitBelow<T>([&](T& match) { found.push_back(&match); }, inactiveToo);
        return found;
    }
    // The same without a list, for calls that leave the tree as it is.
    template <class T, class Visitor>
    void VisitBelow(const Visitor& visit, bool inactiveToo = false) const {
        if (!inactiveToo && !m_IsActiveInTree) return;
        for (Component* component : m_Components)
            if (T* match = Cast<T>(component)) visit(*match);
        for (const SceneObject* child : m_Children) child->VisitBelow<T>(visit, inactiveToo);
    }

    // At the end of the frame, with everything below. Until then nothing changes. Twice does nothing.
    void Destroy();
    void DestroyNow();
    void Discard();  // switched off at once, destroyed at the end of the frame
    bool IsDestroyed() const { return m_IsDoomed || !IsAlive(); }

    // Stays when another scene is loaded. For objects at the top of the tree.
    void KeepAcrossScenes();

  private:
    friend class Scene;
    friend class LifeCalls;
    friend class Component;
    friend class TreeBuilder;

    explicit SceneObject(Scene& scene) : m_Scene(&scene) {}
    // Nothing of what these make is switched on.
    static SceneObject& MakeOff(std::string_view name, Scene& scene, SceneObject* parent);
    static SceneObject& CopyOff(const SceneObject& original, Scene& scene, SceneObject* parent,
                                CopyMap& copies);
    static SceneObject& CopyWithFields(const SceneObject& original, Scene& scene, SceneObject* parent);
    void Hold(Component& component, const TypeInfo& type);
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
    bool m_IsIncomplete = false;  // a panel that misses a widget: it is never switched on
    bool m_IsDoomed = false;      // waits for the end of the frame
    bool m_IsBeingDestroyed = false;
};

}  // namespace engine
