#pragma once

#include <functional>
#include <initializer_list>
#include <source_location>
#include <string>
#include <type_traits>
#include <utility>

#include "foundation/ValueText.h"

// What a piece of static state belongs to. A new level takes the run and the visit to the editor along that
// went on in the one before.
enum class Life { Level, Run, EditorVisit };

// Gives all fields of that life their first values. Only Sandbox::Clear, GameStateSim::Enter and
// GameStateSandbox::Enter call it, so whoever adds a field has nothing else to do.
void BeginLife(Life life);

// One field in the list that a life goes through.
class LifeField {
  public:
    using Visitor = std::function<void(const std::string& place, const std::string& value)>;
    static void VisitAll(const Visitor& visit);  // with the file and line in which each is declared

  protected:
    LifeField() = default;  // in no list
    LifeField(Life life, std::source_location place);
    LifeField(const LifeField&) = delete;
    LifeField& operator=(const LifeField&) = delete;
    ~LifeField();

  private:
    friend void BeginLife(Life life);
    virtual void BeginAnew() = 0;
    virtual std::string Text() const = 0;

    // Ready before any field is made, in whatever order that happens.
    static constinit LifeField* m_First;

    LifeField* m_Next = nullptr;
    Life m_Life = Life::Level;
    std::source_location m_Place;
};

// A number, a flag or a pointer. Any other value is a base class of its field.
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

template <class T, Life life>
class OfLife : public std::conditional_t<std::is_class_v<T>, T, PlainOfLife<T>> {
    using Base = std::conditional_t<std::is_class_v<T>, T, PlainOfLife<T>>;
    struct Nothing;

  public:
    OfLife(std::source_location place = std::source_location::current()) : OfLife(T(), place) {}
    explicit OfLife(T first, std::source_location place = std::source_location::current())
        : Base(first), m_LifeField(*this, std::move(first), place) {}
    // A copy is a mere value.
    OfLife(const OfLife& other) : Base(other.Value()), m_LifeField(*this) {}
    OfLife& operator=(const OfLife& other) {
        Value() = other.Value();
        return *this;
    }
    T& operator=(T other) { return Value() = std::move(other); }
    T& operator=(std::initializer_list<Nothing>) { return Value() = T(); }  // {}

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

// A static field says whose life it shares where it is declared:
//     static inline OfLevel<bool> m_Cheated{false};
// It reads and writes like the plain value, and costs no more.
template <class T>
using OfLevel = OfLife<T, Life::Level>;
template <class T>
using OfRun = OfLife<T, Life::Run>;
template <class T>
using OfEditorVisit = OfLife<T, Life::EditorVisit>;
