#pragma once

#include <vector>

#include "engine/scene/Component.h"

namespace engine {

class SceneObject;

// The one place where components are switched on and off, so that the order of their life calls is the same
// whatever caused it. Callbacks may change the tree while a call is under way: each component is asked again
// when its turn comes.
class LifeCalls {
  public:
    // After the tree was built, moved or activated: brings every component below into the state it should
    // have.
    static void Refresh(SceneObject& tree);
    static void Refresh(Component& component);
    static void DestroyNow(SceneObject& tree);
    static void DestroyNow(Component& component);
    // The first-time calls of all that is on, in the order in which it was enabled.
    static void StartPending();

  private:
    static void MarkActive(SceneObject& tree, bool parentActive, std::vector<Keep<Component>>& components);
    static void Collect(SceneObject& tree, std::vector<Keep<Component>>& components);
    static void SwitchOff(Component& component);
    static bool CallDestroyed(SceneObject& tree);  // true when there was anything to call
    static bool CallDestroyed(Component& component);
    static void BuryTree(SceneObject& tree);
};

// The components that override one kind of update, in the order in which they were enabled.
class UpdateList {
  public:
    UpdateList(int pass, void (Component::*call)()) : m_Pass(pass), m_Call(call) {}
    void Add(Component& component);
    void Remove(Component& component);
    void Run();  // what is enabled meanwhile waits for the next run

    static UpdateList& FixedUpdates();
    static UpdateList& Updates();
    static UpdateList& LateUpdates();

  private:
    int Index() const { return m_Pass == FixedUpdatePass ? 0 : m_Pass == UpdatePass ? 1 : 2; }
    void Close();  // the gaps that removals left

    int m_Pass;
    void (Component::*m_Call)();
    std::vector<Component*> m_Components;
    bool m_HasGaps = false;
};

}  // namespace engine
