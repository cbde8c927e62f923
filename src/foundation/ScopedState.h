#pragma once

#include <functional>
#include <initializer_list>
#include <source_location>
#include <string>
#include <type_traits>
#include <utility>

#include "foundation/ValueText.h"

// How long a piece of static state lasts. A new level also resets what belongs to a run or to a visit to the
// editor.
enum class StateScope { Level, Run, Editor };

// Resets every field of that scope to its initial value. Only Sandbox::Clear, GameStateSim::Enter and
// GameStateSandbox::Enter call this, so adding a field needs no further code.
void ResetScopedState(StateScope scope);

// Base of all fields that ResetScopedState resets. The fields form a linked list, which each joins in its
// constructor.
class ScopedField {
  public:
    using Visitor = std::function<void(const std::string& location, const std::string& value)>;
    static void VisitAll(const Visitor& visit);  // names each field by its file, line and column

  protected:
    ScopedField() = default;  // for copies, which stay out of the list
    ScopedField(StateScope scope, std::source_location location);
    ScopedField(const ScopedField&) = delete;
    ScopedField& operator=(const ScopedField&) = delete;
    ~ScopedField();

  private:
    friend void ResetScopedState(StateScope scope);
    virtual void Reset() = 0;
    virtual std::string Text() const = 0;

    // Constant-initialized, because static fields of other files join the list in any order.
    static constinit ScopedField* m_First;

    ScopedField* m_Next = nullptr;
    StateScope m_Scope = StateScope::Level;
    std::source_location m_Location;
};

// Holds a number, a flag or a pointer and behaves like it. ScopedState derives from this class because it
// can't derive from such a type itself.
template <class T>
class ScopedScalar {
  public:
    explicit ScopedScalar(T value) : m_Value(value) {}
    constexpr operator T&() { return m_Value; }
    constexpr operator const T&() const { return m_Value; }
    constexpr T operator->() const requires std::is_pointer_v<T> { return m_Value; }
    constexpr T* operator&() { return &m_Value; }
    T& operator+=(T other) { return m_Value += other; }
    T& operator-=(T other) { return m_Value -= other; }

  private:
    T m_Value;
};

// A value of type T that ResetScopedState(scope) resets. Use the short names below.
template <class T, StateScope scope>
class ScopedState : public std::conditional_t<std::is_class_v<T>, T, ScopedScalar<T>> {
    using Base = std::conditional_t<std::is_class_v<T>, T, ScopedScalar<T>>;
    struct Nothing;

  public:
    ScopedState(std::source_location location = std::source_location::current())
        : ScopedState(T(), location) {}
    explicit ScopedState(T initial, std::source_location location = std::source_location::current())
        : Base(initial), m_ScopedField(*this, std::move(initial), location) {}
    // A copy holds only the value and is never reset.
    ScopedState(const ScopedState& other) : Base(other.Value()), m_ScopedField(*this) {}
    ScopedState& operator=(const ScopedState& other) {
        Value() = other.Value();
        return *this;
    }
    T& operator=(T other) { return Value() = std::move(other); }
    T& operator=(std::initializer_list<Nothing>) { return Value() = T(); }  // allows `field = {}`

  private:
    T& Value() { return *this; }
    const T& Value() const { return *this; }

    class Field final : public ScopedField {
      public:
        explicit Field(ScopedState& owner) : m_Owner(owner) {}
        Field(ScopedState& owner, T initial, std::source_location location)
            : ScopedField(scope, location), m_Owner(owner), m_InitialValue(std::move(initial)) {}

      private:
        void Reset() override { m_Owner.Value() = m_InitialValue; }
        std::string Text() const override { return ValueText(m_Owner.Value()); }

        ScopedState& m_Owner;
        const T m_InitialValue{};
    };
    Field m_ScopedField;
};

// Types for static fields that have to be reset when their scope begins, for example
// static inline LevelScoped<bool> m_Cheated{false};
// The field is used like a plain bool, and costs no more.
template <class T>
using LevelScoped = ScopedState<T, StateScope::Level>;
template <class T>
using RunScoped = ScopedState<T, StateScope::Run>;
template <class T>
using EditorScoped = ScopedState<T, StateScope::Editor>;
