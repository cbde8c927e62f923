#pragma once

#include "engine/scene/SceneObject.h"
#include "foundation/scene/Show.h"

// A group of objects that only few joints or edges show, such as the icon of an anchor. A bridge has hundreds
// of these, so each gets such objects only when somebody asks for one of them. `Parts` is the component of
// the group's template that refers to them.
template <class Parts>
class LateParts {
  public:
    LateParts(const engine::Ref<engine::SceneObject>& original,
              const engine::Ref<engine::SceneObject>& parent)
        : m_Original(original), m_Parent(parent) {}
    LateParts(const LateParts&) = delete;
    LateParts& operator=(const LateParts&) = delete;

    Parts* Get() {
        if (!m_Parts && m_Original && m_Parent)
            m_Parts = engine::SceneObject::Copy(*m_Original, m_Parent).template Get<Parts>();
        return m_Parts;
    }
    Parts* IfCreated() const { return m_Parts; }

  private:
    const engine::Ref<engine::SceneObject>&m_Original, &m_Parent;
    engine::Ref<Parts> m_Parts;
};

// One of these objects, or a component of it. It is used like a Ref.
template <auto Field>
class LatePart;
template <class Parts, class T, engine::Ref<T> Parts::*Field>
class LatePart<Field> {
  public:
    explicit LatePart(LateParts<Parts>& parts) : m_Parts(parts) {}

    T* Get() const { return In(m_Parts.Get()); }
    T* IfCreated() const { return In(m_Parts.IfCreated()); }
    T* operator->() const { return &**this; }
    T& operator*() const { return *engine::Ref<T>(Get()); }
    operator T*() const { return Get(); }
    operator engine::Ref<T>() const { return Get(); }

  private:
    static T* In(Parts* parts) { return parts ? (parts->*Field).Get() : nullptr; }

    LateParts<Parts>& m_Parts;
};

// Like the functions in Show.h. A part that doesn't exist yet is hidden, so these don't create it.
template <auto Field>
void Show(const LatePart<Field>& part, bool shown) {
    Show(shown ? part.Get() : part.IfCreated(), shown);
}
template <auto Field>
bool IsShown(const LatePart<Field>& part) {
    return IsShown(part.IfCreated());
}
