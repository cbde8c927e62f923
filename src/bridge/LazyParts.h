#pragma once

#include "engine/scene/SceneObject.h"
#include "foundation/scene/Visibility.h"

// A group of objects that only few joints or edges show, such as the icon of an anchor. It is created when
// one of its objects is first used, because a bridge has hundreds of joints and edges. `Parts` is the
// component of the group's template that refers to them.
template <class Parts>
class LazyParts {
  public:
    LazyParts(const engine::Ref<engine::SceneObject>& original,
              const engine::Ref<engine::SceneObject>& parent)
        : m_Original(original), m_Parent(parent) {}
    LazyParts(const LazyParts&) = delete;
    LazyParts& operator=(const LazyParts&) = delete;

    Parts* Get() {
        if (!m_Parts && m_Original && m_Parent)
            m_Parts = engine::SceneObject::Copy(*m_Original, m_Parent).template Get<Parts>();
        return m_Parts;
    }
    Parts* GetIfCreated() const { return m_Parts; }

  private:
    const engine::Ref<engine::SceneObject>&m_Original, &m_Parent;
    engine::Ref<Parts> m_Parts;
};

// One of these objects, or a component of it. It is used like a Ref.
template <auto Field>
class LazyPart;
template <class Parts, class T, engine::Ref<T> Parts::*Field>
class LazyPart<Field> {
  public:
    explicit LazyPart(LazyParts<Parts>& parts) : m_Parts(parts) {}

    T* Get() const { return FieldOf(m_Parts.Get()); }
    T* GetIfCreated() const { return FieldOf(m_Parts.GetIfCreated()); }
    T* operator->() const { return &**this; }
    T& operator*() const { return *engine::Ref<T>(Get()); }
    operator T*() const { return Get(); }
    operator engine::Ref<T>() const { return Get(); }

  private:
    static T* FieldOf(Parts* parts) { return parts ? (parts->*Field).Get() : nullptr; }

    LazyParts<Parts>& m_Parts;
};

// Like the functions in Visibility.h. A part that doesn't exist yet is hidden, so these don't create it.
template <auto Field>
void SetVisible(const LazyPart<Field>& part, bool shown) {
    SetVisible(shown ? part.Get() : part.GetIfCreated(), shown);
}
template <auto Field>
bool IsVisible(const LazyPart<Field>& part) {
    return IsVisible(part.GetIfCreated());
}
