#pragma once

#include "engine/content/Fields.h"
#include "engine/core/Assert.h"
#include "engine/scene/Ref.h"

namespace engine {

class SceneObject;
class Transform;

// Gives a scene object one ability, such as being drawn or clicked. The functions below are called in this
// order:
// - When the component becomes active: Created (only the first time), then Enabled. It becomes active when it
//   is added or enabled, or when its object is created, copied, activated or moved to an active parent. The
//   calls come before that function returns, parents before children, components in the order in which they
//   were added.
// - Before the first update or fixed step: Started, once.
// - When the component becomes inactive: Disabled, in the same order, before the function that caused it
//   returns.
// - When an object is destroyed: first Disabled for everything in its tree, then Destroyed for everything.
//   After that, each Ref to them is null.
class Component : public Entity {
  public:
    // Creates a component that is in no object yet.
    template <class T>
    static T* New() {
        static const short number = NextClassNumber();
        T* component = new T();
        static_cast<Component*>(component)->m_ClassNumber = number;
        return component;
    }

    virtual void Created() {}
    virtual void Enabled() {}
    virtual void Started() {}
    virtual void FixedUpdate() {}
    virtual void Update() {}
    virtual void LateUpdate() {}
    virtual void Disabled() {}
    virtual void Destroyed() {}

    SceneObject& Object() const { return *m_Object; }
    Transform& GetTransform() const;
    const TypeInfo& Type() const { return *m_Type; }
    // Numbers the classes of components, for Cast().
    short ClassNumber() const {
        ASSERT(m_ClassNumber > 0);  // made by New()
        return m_ClassNumber;
    }
    static constexpr short MaxClasses = 1024;

    // IsEnabled() is the component's own switch. IsActiveAndEnabled() also requires that the object and all
    // its parents are active.
    bool IsEnabled() const { return m_IsEnabled; }
    void SetEnabled(bool enabled);
    bool IsActiveAndEnabled() const { return m_IsActiveAndEnabled; }

    void Destroy();     // takes effect at the end of the frame
    void DestroyNow();  // takes effect at once

  private:
    static short NextClassNumber();

    friend class SceneObject;
    friend class ComponentLifecycle;
    friend class TreeBuilder;
    friend class UpdateList;

    SceneObject* m_Object = nullptr;
    // Set when this component is destroyed, so that Object() stays valid for whoever keeps it.
    StrongRef<SceneObject> m_KeptObject;
    const TypeInfo* m_Type = nullptr;
    size_t m_IndexInList[3] = {};  // index in each UpdateList: fixed updates, updates, late updates
    short m_ClassNumber = 0;
    bool m_IsEnabled = true;
    bool m_IsActiveAndEnabled = false;
    bool m_WasCreated = false;
    bool m_WasStarted = false;
    bool m_IsBeingDestroyed = false;
};

}  // namespace engine
