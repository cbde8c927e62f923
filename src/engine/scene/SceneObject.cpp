/*
 * Creates, copies, moves and destroys the objects of the scene trees. The link between an object
 * and its parent is stored twice, as m_Parent and as an entry in the list that Siblings() picks,
 * so the methods here change both together. New objects and copies are built inactive, and
 * ComponentLifecycle::ApplyActiveState() comes last, when parent, fields and pose are set.
 * Destroy() only queues an object for the end of the frame, while DestroyNow() hands it to
 * ComponentLifecycle at once.
 */
#include "engine/scene/SceneObject.h"

#include <algorithm>

#include "engine/content/FieldReader.h"
#include "engine/scene/ComponentLifecycle.h"
#include "engine/scene/Scene.h"

namespace engine {

// A parent decides the scene, so `scene` counts only for a new root.
SceneObject& SceneObject::MakeInactive(std::string_view name, Scene& scene, SceneObject* parent) {
    auto* object = new SceneObject(parent ? *parent->m_Scene : scene);
    object->name = name;
    object->m_Parent = parent;
    // This must follow the assignment of m_Parent, by which Siblings() chooses the list.
    object->Siblings().push_back(object);
    return *object;
}

SceneObject& SceneObject::Make(std::string_view name, SceneObject* parent) {
    SceneObject& object = MakeInactive(name, Scene::Current(), parent);
    ComponentLifecycle::ApplyActiveState(object);
    return object;
}

// The first of two passes: it builds the whole tree and notes in `copies` which copy belongs to
// which original. Component fields wait for CopyAllFields(), because a field may refer to an
// object further on in the tree that has no copy yet.
SceneObject& SceneObject::CopyInactive(const SceneObject& original, Scene& scene, SceneObject* parent,
                                       CopyMap& copies) {
    SceneObject& copy = MakeInactive(original.name, scene, parent);
    copy.tag = original.tag;
    copy.layer = original.layer;
    copy.m_IsActive = original.m_IsActive;
    copy.m_IsIncomplete = original.m_IsIncomplete;
    copy.transform.m_LocalPosition = original.transform.m_LocalPosition;
    copy.transform.m_LocalRotation = original.transform.m_LocalRotation;
    copy.transform.m_LocalScale = original.transform.m_LocalScale;
    copies.Add(original, copy);
    copy.m_Components.reserve(original.m_Components.size());
    for (const Component* component : original.m_Components) {
        Component* made = component->Type().make();
        made->m_IsEnabled = component->m_IsEnabled;
        copy.AddInactive(*made, component->Type());
        copies.Add(*component, *made);
    }
    copy.m_Children.reserve(original.m_Children.size());
    for (const SceneObject* child : original.m_Children) CopyInactive(*child, scene, &copy, copies);
    return copy;
}

namespace {

// The second pass pairs components and children by index. This works because CopyInactive() adds
// them in the order of the original, so neither tree may change between the passes.
void CopyAllFields(const SceneObject& from, SceneObject& to, const CopyMap& copies) {
    for (size_t i = 0; i < from.Components().size(); i++) {
        const Component& original = *from.Components()[i];
        // A field list needs the address of the component's own class, which toOwner() returns.
        CopyFields(original.Type(), original.Type().toOwner(*to.Components()[i]),
                   original.Type().toOwner(const_cast<Component&>(original)), copies);
    }
    for (size_t i = 0; i < from.Children().size(); i++)
        CopyAllFields(*from.Children()[i], *to.Children()[i], copies);
}

}  // namespace

SceneObject& SceneObject::CopyWithFields(const SceneObject& original, Scene& scene, SceneObject* parent) {
    CopyMap copies;
    SceneObject& copy = CopyInactive(original, parent ? *parent->m_Scene : scene, nullptr, copies);
    CopyAllFields(original, copy, copies);
    if (!parent) return copy;
    // The copy gets its parent only now, because that may itself be in the copied tree. Until then it is the
    // scene's last root.
    copy.Siblings().pop_back();
    copy.m_Parent = parent;
    // If the world pose was read while the copy was still a root, it lacks the parent's share and
    // has to be computed again.
    copy.transform.MarkChanged();
    parent->m_Children.push_back(&copy);
    return copy;
}

SceneObject& SceneObject::Copy(const SceneObject& original, SceneObject* parent) {
    SceneObject& copy = CopyWithFields(original, Scene::Current(), parent);
    ComponentLifecycle::ApplyActiveState(copy);
    return copy;
}

SceneObject& SceneObject::CopyAt(const SceneObject& original, Vector3 position, Quaternion rotation,
                                 SceneObject* parent) {
    SceneObject& copy = CopyWithFields(original, Scene::Current(), parent);
    // The pose is in world space and is set before activation, so that components never become
    // active at the original's place. The scale stays the local one of the original.
    copy.transform.SetPositionAndRotation(position, rotation);
    ComponentLifecycle::ApplyActiveState(copy);
    return copy;
}

void SceneObject::SetActive(bool active) {
    if (m_IsActive == active) return;
    m_IsActive = active;
    ComponentLifecycle::ApplyActiveState(*this);
}

void SceneObject::SetLayerOfTree(int newLayer) {
    layer = newLayer;
    for (SceneObject* child : m_Children) child->SetLayerOfTree(newLayer);
}

// The result depends on the current m_Parent and m_Scene. To move an object, take it out of this
// list first, then change those two, then call this again for the new list.
std::vector<SceneObject*>& SceneObject::Siblings() const {
    return m_Parent ? m_Parent->m_Children : m_Scene->m_Roots;
}

void SceneObject::Detach() {
    // Thousands of siblings may be destroyed in one frame. Mostly the oldest go first, so this search is
    // short.
    auto& siblings = Siblings();
    if (const auto self = std::find(siblings.begin(), siblings.end(), this); self != siblings.end())
        siblings.erase(self);
    // This needs m_Parent, because the world pose is derived from it. Afterwards the local pose
    // equals the world pose, so the object stays in place without its parent.
    if (m_Parent) transform.FreezeInWorld();
    m_Parent = nullptr;
}

void SceneObject::SetParent(SceneObject* parent, KeepPose keep) {
    // A parent that is the object itself or lies below it would close a loop, in which walks along
    // m_Parent such as IsBelow() would never end.
    if (parent == m_Parent || parent == this || (parent && parent->IsBelow(*this))) return;
    // Both are read while the old parent still applies.
    const Vector3 position = transform.Position();
    const Quaternion rotation = transform.Rotation();
    std::erase(Siblings(), this);
    m_Parent = parent;
    if (parent && parent->m_Scene != m_Scene) MoveToScene(*parent->m_Scene);
    Siblings().push_back(this);
    // The setters below return early if the local value stays the same, which alone would leave
    // the world pose of the old parent in use.
    transform.MarkChanged();
    // Only position and rotation are kept in the world. A root with scale 1 that moves below a
    // parent with scale 2 gets the world scale 2.
    if (keep == KeepPose::InWorld) transform.SetPositionAndRotation(position, rotation);
    ComponentLifecycle::ApplyActiveState(*this);
}

size_t SceneObject::SiblingIndex() const {
    const auto& siblings = Siblings();
    return static_cast<size_t>(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

// The index counts without the object itself. In A, B, C, moving A to 1 leaves B, C and then gives
// B, A, C. An index of 9 is cut to 2, the end of the shortened list.
void SceneObject::SetSiblingIndex(size_t index) {
    auto& siblings = Siblings();
    std::erase(siblings, this);
    siblings.insert(siblings.begin() + static_cast<ptrdiff_t>(std::min(index, siblings.size())), this);
}

// An object doesn't count as below itself, since the walk starts at its parent.
bool SceneObject::IsBelow(const SceneObject& other) const {
    for (const SceneObject* object = m_Parent; object; object = object->m_Parent)
        if (object == &other) return true;
    return false;
}

void SceneObject::MoveToScene(Scene& scene) {
    m_Scene = &scene;
    for (SceneObject* child : m_Children) child->MoveToScene(scene);
}

void SceneObject::KeepAcrossScenes() {
    if (m_Parent || m_Scene == &Scene::Persistent()) return;
    // This has to come before MoveToScene(), after which Siblings() would be the persistent roots.
    // The object would then stay among the old scene's roots too and be destroyed with them.
    std::erase(Siblings(), this);
    MoveToScene(Scene::Persistent());
    Siblings().push_back(this);
}

// For "Body/Wheel", `first` is "Body" and the search goes on with "Wheel" below it. If two
// siblings are named "Body" and only the second has a "Wheel", that one is still found. Inactive
// objects are searched too.
SceneObject* SceneObject::FindAmong(const std::vector<SceneObject*>& objects, std::string_view path) {
    const std::string_view first = path.substr(0, path.find('/'));
    for (SceneObject* object : objects) {
        if (object->name != first) continue;
        if (first.size() == path.size()) return object;
        if (SceneObject* found = object->FindChild(path.substr(first.size() + 1))) return found;
    }
    return nullptr;
}

SceneObject* SceneObject::FindChild(std::string_view path) const {
    return FindAmong(m_Children, path);
}

SceneObject* SceneObject::FindBelow(std::string_view searchedName) const {
    for (SceneObject* child : m_Children) {
        if (child->name == searchedName) return child;
        if (SceneObject* found = child->FindBelow(searchedName)) return found;
    }
    return nullptr;
}

void SceneObject::AddInactive(Component& component, const TypeInfo& type) {
    component.m_Object = this;
    component.m_Type = &type;
    m_Components.push_back(&component);
}

void SceneObject::Attach(Component& component, const TypeInfo& type) {
    AddInactive(component, type);
    ComponentLifecycle::ApplyActiveState(component);
}

Component& SceneObject::Add(const TypeInfo& type) {
    Component& component = *type.make();
    Attach(component, type);
    return component;
}

void SceneObject::Destroy() {
    if (IsDestroyed()) return;
    // From here on IsDestroyed() is true, so the object is queued only once.
    m_IsDestroyQueued = true;
    Scene::QueueDestroy(*this);
}

void SceneObject::DestroyNow() {
    ComponentLifecycle::DestroyNow(*this);
}

void SceneObject::Discard() {
    SetActive(false);
    Destroy();
}

}  // namespace engine
