#include "engine/scene/ComponentLifecycle.h"

#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"

namespace engine {
namespace {

// Components that are active but whose Started() hasn't been called yet.
std::vector<Ref<Component>>& Unstarted() {
    static std::vector<Ref<Component>> components;
    return components;
}

// The number of ApplyActiveState() calls on the stack that deactivate a tree. Some of its components may
// still be on, although all of its objects are already marked as inactive.
int runningDeactivations = 0;

}  // namespace

void ComponentLifecycle::MarkActive(SceneObject& tree, bool parentActive, Components& components) {
    const bool wasActive = tree.m_IsActiveInTree;
    tree.m_IsActiveInTree =
        parentActive && tree.m_IsActive && !tree.m_IsIncomplete && !tree.m_IsBeingDestroyed;
    // Nothing changes below an object that stays inactive.
    if (!wasActive && !tree.m_IsActiveInTree && runningDeactivations == 0) return;
    components.insert(components.end(), tree.m_Components.begin(), tree.m_Components.end());
    for (SceneObject* child : tree.m_Children) MarkActive(*child, tree.m_IsActiveInTree, components);
}

void ComponentLifecycle::ApplyActiveState(SceneObject& tree) {
    const bool parentActive =
        tree.m_Parent ? tree.m_Parent->m_IsActiveInTree : !tree.m_Scene->m_IsNeverActive;
    Components components;
    MarkActive(tree, parentActive, components);
    const int deactivates = tree.m_IsActiveInTree ? 0 : 1;
    runningDeactivations += deactivates;
    for (Component* component : components)
        if (component->IsAlive()) ApplyActiveState(*component);
    runningDeactivations -= deactivates;
}

void ComponentLifecycle::ApplyActiveState(Component& component) {
    if (component.m_IsBeingDestroyed) return;
    StrongRef<Component> kept(&component);
    const bool objectActive = component.m_Object->m_IsActiveInTree;
    if (objectActive && !component.m_WasCreated) {
        component.m_WasCreated = true;
        component.Created();
        // Created() may have changed anything, and may even have destroyed this component.
        if (!component.IsAlive() || component.m_IsBeingDestroyed) return;
    }
    const bool shouldBeOn = component.m_Object->m_IsActiveInTree && component.m_IsEnabled;
    if (shouldBeOn == component.m_IsActiveAndEnabled) return;
    if (!shouldBeOn) return Deactivate(component);
    component.m_IsActiveAndEnabled = true;
    if (!component.m_WasStarted) Unstarted().push_back(&component);
    UpdateList::FixedUpdates().Add(component);
    UpdateList::Updates().Add(component);
    UpdateList::LateUpdates().Add(component);
    component.Enabled();
}

void ComponentLifecycle::Deactivate(Component& component) {
    if (!component.m_IsActiveAndEnabled) return;
    component.m_IsActiveAndEnabled = false;
    UpdateList::FixedUpdates().Remove(component);
    UpdateList::Updates().Remove(component);
    UpdateList::LateUpdates().Remove(component);
    component.Disabled();
}

bool ComponentLifecycle::CallDestroyed(SceneObject& tree) {
    Components components;
    Collect(tree, components);
    bool wasCalled = false;
    for (Component* component : components) {
        const SceneObject& object = component->Object();
        // An earlier call of Destroyed() may have moved or destroyed this component.
        const bool isHere = component->IsAlive() && (&object == &tree || object.IsBelow(tree));
        if (isHere && CallDestroyed(*component)) wasCalled = true;
    }
    return wasCalled;
}

bool ComponentLifecycle::CallDestroyed(Component& component) {
    if (std::exchange(component.m_IsBeingDestroyed, true)) return false;
    StrongRef<Component> kept(&component);
    component.Destroyed();
    return true;
}

void ComponentLifecycle::Collect(SceneObject& tree, Components& components) {
    for (Component* component : tree.m_Components)
        if (component->m_WasCreated && !component->m_IsBeingDestroyed) components.push_back(component);
    for (SceneObject* child : tree.m_Children) Collect(*child, components);
}

void ComponentLifecycle::DestroyNow(SceneObject& tree) {
    // If a callback in the tree calls DestroyNow() for the tree again, that call does nothing.
    if (!tree.IsAlive() || std::exchange(tree.m_IsBeingDestroyed, true)) return;
    tree.m_IsDestroyQueued = true;
    StrongRef<SceneObject> kept(&tree);
    ApplyActiveState(tree);  // deactivates everything in the tree
    while (CallDestroyed(tree)) {
        // A call of Destroyed() may have added objects to the tree, so this repeats until there are none
        // left.
    }
    tree.Detach();
    MarkTreeDestroyed(tree);
}

void ComponentLifecycle::DestroyNow(Component& component) {
    if (!component.IsAlive() || component.m_Object->m_IsBeingDestroyed) return;
    if (std::exchange(component.m_IsBeingDestroyed, true)) return;
    StrongRef<Component> kept(&component);
    Deactivate(component);
    if (component.m_WasCreated) component.Destroyed();
    if (!component.IsAlive()) return;
    std::erase(component.m_Object->m_Components, &component);
    component.m_KeptObject = StrongRef<SceneObject>(component.m_Object);
    component.MarkDestroyed();
}

void ComponentLifecycle::MarkTreeDestroyed(SceneObject& tree) {
    for (SceneObject* child : tree.m_Children) MarkTreeDestroyed(*child);
    bool isKept = tree.GetControlBlock()->strongRefCount > 0;
    tree.MarkDestroyed();  // before its components, which keep it: the last in the list are freed first
    for (Component* component : tree.m_Components) {
        // Whoever keeps a component may still ask for its object and the object's position.
        isKept |= component->GetControlBlock()->strongRefCount > 0;
        component->m_KeptObject = StrongRef<SceneObject>(&tree);
        component->MarkDestroyed();
    }
    if (isKept) tree.transform.FreezeInWorld();
    tree.m_Parent = nullptr;
}

void ComponentLifecycle::StartPending() {
    // Started() may activate other components, which adds them to this list.
    for (size_t i = 0; i < Unstarted().size(); i++) {
        Component* component = Unstarted()[i];
        if (!component || !component->m_IsActiveAndEnabled || std::exchange(component->m_WasStarted, true))
            continue;
        component->Started();
    }
    Unstarted().clear();
}

UpdateList& UpdateList::FixedUpdates() {
    static UpdateList list(FixedUpdatePass, &Component::FixedUpdate);
    return list;
}

UpdateList& UpdateList::Updates() {
    static UpdateList list(UpdatePass, &Component::Update);
    return list;
}

UpdateList& UpdateList::LateUpdates() {
    static UpdateList list(LateUpdatePass, &Component::LateUpdate);
    return list;
}

void UpdateList::Add(Component& component) {
    if (!(component.Type().passes & m_Pass)) return;
    component.m_IndexInList[Index()] = m_Components.size();
    m_Components.push_back(&component);
}

void UpdateList::Remove(Component& component) {
    const size_t index = component.m_IndexInList[Index()];
    // A component that doesn't override this call was never added.
    if (index >= m_Components.size() || m_Components[index] != &component) return;
    m_Components[index] = nullptr;
    m_HasGaps = true;
}

void UpdateList::RemoveGaps() {
    m_HasGaps = false;
    size_t kept = 0;
    for (Component* component : m_Components) {
        if (!component) continue;
        component->m_IndexInList[Index()] = kept;
        m_Components[kept++] = component;
    }
    m_Components.resize(kept);
}

void UpdateList::Run() {
    const size_t count = m_Components.size();
    for (size_t i = 0; i < count; i++)
        if (Component* component = m_Components[i]) (component->*m_Call)();
    if (m_HasGaps) RemoveGaps();
}

}  // namespace engine
