#pragma once

#include <vector>

#include "engine/scene/Component.h"

namespace engine {

class SceneObject;

// Calls Created, Started, Enabled, Disabled and Destroyed of all components. Only this class does, so their
// order is always the same. Each of these calls may change the tree, so the state of a component is checked
// again right before its turn.
class ComponentLifecycle {
  public:
    // Activates or deactivates each component of the tree as needed. Called after the tree was built, moved,
    // activated or deactivated.
    static void ApplyActiveState(SceneObject& tree);
    static void ApplyActiveState(Component& component);
    static void DestroyNow(SceneObject& tree);
    static void DestroyNow(Component& component);
    // Calls Started() for all components that became active since the last time, in that order.
    static void StartPending();

  private:
    // A component that is destroyed before its turn keeps its memory until the end of the frame.
    using Components = std::vector<Component*>;

    static void MarkActive(SceneObject& tree, bool parentActive, Components& components);
    // Adds the components whose Destroyed() hasn't been called yet.
    static void Collect(SceneObject& tree, Components& components);
    static void Deactivate(Component& component);
    static bool CallDestroyed(SceneObject& tree);  // returns whether there was anything to call
    static bool CallDestroyed(Component& component);
    static void MarkTreeDestroyed(SceneObject& tree);
};

// The active components that override one kind of update, in the order in which they became active.
class UpdateList {
  public:
    UpdateList(int pass, void (Component::*call)()) : m_Pass(pass), m_Call(call) {}
    void Add(Component& component);
    void Remove(Component& component);
    void Run();  // components that are activated meanwhile wait for the next run

    static UpdateList& FixedUpdates();
    static UpdateList& Updates();
    static UpdateList& LateUpdates();

  private:
    int Index() const { return m_Pass == FixedUpdatePass ? 0 : m_Pass == UpdatePass ? 1 : 2; }
    void RemoveGaps();

    int m_Pass;
    void (Component::*m_Call)();
    std::vector<Component*> m_Components;
    bool m_HasGaps = false;
};

}  // namespace engine
