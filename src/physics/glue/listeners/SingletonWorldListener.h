#pragma once

#include "physics/world/IWorldListener.h"
#include "physics/world/World.h"

namespace Kelo::Physics::Scene {

// The base of listeners to the world that aren't components. Each derived class has one current instance. If
// another instance is made, say because a content file has other settings, that one takes over.
template <class TClass>
class SingletonWorldListener : public KeloPhysics::IWorldListener {
  public:
    static TClass& instance() {
        if (!s_Current) {
            static TClass& first = *new TClass();
            s_Current = &first;
        }
        return static_cast<TClass&>(*s_Current);
    }

    SingletonWorldListener(const SingletonWorldListener&) = delete;
    SingletonWorldListener& operator=(const SingletonWorldListener&) = delete;

    // Called at the start of each step, so that the listener is also registered with a new world.
    void Enable() {
        KeloPhysics::World* world = KeloPhysics::World::instance();
        if (!world || world == m_World) return;
        Disable();
        world->worldListeners.push_back(this);
        m_World = world;
    }
    void Disable() {
        if (m_World) std::erase(m_World->worldListeners, static_cast<KeloPhysics::IWorldListener*>(this));
        m_World = nullptr;
    }
    bool isEnabled() const { return m_World != nullptr; }

  protected:
    SingletonWorldListener() {
        if (s_Current) s_Current->Disable();
        s_Current = this;  // a pointer to the base, because the constructor of TClass hasn't run yet
    }
    ~SingletonWorldListener() {
        Disable();
        if (s_Current == this) s_Current = nullptr;
    }

  private:
    static inline SingletonWorldListener* s_Current = nullptr;
    engine::Ref<KeloPhysics::World> m_World;
};

}  // namespace Kelo::Physics::Scene
