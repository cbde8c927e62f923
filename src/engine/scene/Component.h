#pragma once

#include "engine/content/Fields.h"
#include "engine/scene/Ref.h"

namespace engine {

class SceneObject;
class Transform;

// One ability of a scene object. The life calls come in this order:
// - switched on (made, copied, activated, put under an active parent), inside the call that does it:
//   parents before children, components in the order added, each Created (once), then Enabled
// - Started once, before the first update or fixed step
// - switched off: Disabled, in the same order, inside the call
// - destroyed: the whole tree gets Disabled, then Destroyed, then reads as none
class Component : public Entity {
  public:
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

    // Its own switch, and whether it is really on: the object and all parents are active, too.
    bool IsEnabled() const { return m_IsEnabled; }
    void SetEnabled(bool enabled);
    bool IsOn() const { return m_IsOn; }

    void Destroy();     // at the end of the frame
    void DestroyNow();  // inside the call

  private:
    friend class SceneObject;
    friend class LifeCalls;
    friend class TreeBuilder;
    friend class UpdateList;

    SceneObject* m_Object = nullptr;
    Keep<SceneObject> m_KeptObject;  // only once this component is destroyed
    const TypeInfo* m_Type = nullptr;
    size_t m_PlaceInList[3] = {};  // one for each kind of update
    bool m_IsEnabled = true;
    bool m_IsOn = false;
    bool m_WasCreated = false;
    bool m_WasStarted = false;
    bool m_IsBeingDestroyed = false;
};

}  // namespace engine
