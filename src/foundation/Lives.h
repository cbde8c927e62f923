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
enum class Life { Level, Run, EditorVisit };

// Resets every field of that life to its first value. Only Sandbox::Clear, GameStateSim::Enter and
// GameStateSandbox::Enter call this, so adding a field needs no further code.
void BeginLife(Life life);

// Base of all fields that BeginLife resets. The fields form a linked list, which each joins in its
// constructor.
class LifeField {
  public:
    using Visitor = std::function<void(const std::string& place, const std::string& value)>;
    static void VisitAll(const Visitor& visit);  // names each field by its file, line and column

  protected:
    LifeField() = default;  // for copies, which stay out of the list
    LifeField(Life life, std::source_location place);
    LifeField(const LifeField&) = delete;
    LifeField& operator=(const LifeField&) = delete;
    ~LifeField();

  private:
    friend void BeginLife(Life life);
    virtual void BeginAnew() = 0;
    virtual std::string Text() const = 0;

    // Constant-initialized, because static fields of other files join the list in any order.
    static constinit LifeField* m_First;

    LifeField* m_Next = nullptr;
    Life m_Life = Life::Level;
    std::source_location m_Place;
};

// Holds a number, a flag or a pointer and behaves like it. OfLife derives from this class because it can't
// derive from such a type itself.
template <class T>
class PlainOfLife {
  public:
    explicit PlainOfLife(T value) : m_Value(value) {}
    constexpr operator T&() { return m_Value; }
    constexpr operator const T&() const { return m_Value; }
    constexpr T operator->() const requires std::is_pointer_v<T> { return m_Value; }
    constexpr T* operator&() { return &m_Value; }
    T& operator+=(T other) { return m_Value += other; }
    T& operator-=(T other) { return m_Value -= other; }

  private:
    T m_Value;
};

// A value of type T that BeginLife(life) resets. Use it through the short names at the end of this file.
template <class T, Life life>
class OfLife : public std::conditional_t<std::is_class_v<T>, T, PlainOfLife<T>> {
    using Base = std::conditional_t<std::is_class_v<T>, T, PlainOfLife<T>>;
    struct Nothing;

  public:
    OfLife(std::source_location place = std::source_location::current()) : OfLife(T(), place) {}
    explicit OfLife(T first, std::source_location place = std::source_location::current())
        : Base(first), m_LifeField(*this, std::move(first), place) {}
    // A copy holds only the value and is never reset.
    OfLife(const OfLife& other) : Base(other.Value()), m_LifeField(*this) {}
    OfLife& operator=(const OfLife& other) {
        Value() = other.Value();
        return *this;
    }
    T& operator=(T other) { return Value() = std::move(other); }
    T& operator=(std::initializer_list<Nothing>) { return Value() = T(); }  // allows `field = {}`

  private:
    T& Value() { return *this; }
    const T& Value() const { return *this; }

    class Field final : public LifeField {
      public:
        explicit Field(OfLife& owner) : m_Owner(owner) {}
        Field(OfLife& owner, T first, std::source_location place)
            : LifeField(life, place), m_Owner(owner), m_FirstValue(std::move(first)) {}

      private:
        void BeginAnew() override { m_Owner.Value() = m_FirstValue; }
        std::string Text() const override { return ValueText(m_Owner.Value()); }

        OfLife& m_Owner;
        const T m_FirstValue{};
    };
    Field m_LifeField;
};

// Types for static fields that have to be reset when a life begins, for example
// static inline OfLevel<bool> m_Cheated{false};
// The field is used like a plain bool, and costs no more.
template <class T>
using OfLevel = OfLife<T, Life::Level>;
template <class T>
using OfRun = OfLife<T, Life::Run>;
template <class T>
using OfEditorVisit = OfLife<T, Life::EditorVisit>;
