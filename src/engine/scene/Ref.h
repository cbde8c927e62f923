#pragma once

#include <cstdint>
#include <type_traits>
#include <utility>

#include "engine/core/Blocks.h"

namespace engine {

class Entity;

// Shared by an entity and everyone who points at it. Exists until the last of them is gone, so it may outlive
// the entity.
struct ControlBlock {
    Entity* entity = nullptr;
    uint32_t holders = 1;  // the entity itself, and every Ref and Keep
    uint32_t keepers = 0;  // only the Keeps among the holders
    bool alive = true;
    bool buried = false;          // is in the list of entities whose memory will be freed
    uint32_t placeInCopyMap = 0;  // only meaningful while a CopyMap is in use

    static void* operator new(size_t size) { return TakeBlock(size); }
    static void operator delete(void* block, size_t size) { ReturnBlock(block, size); }
};

// Base of scene objects and components, which can be destroyed while others still point at them.
class Entity {
  public:
    Entity(const Entity&) = delete;
    Entity& operator=(const Entity&) = delete;
    virtual ~Entity();
    static void* operator new(size_t size) { return TakeBlock(size); }
    static void operator delete(void* block, size_t size) { ReturnBlock(block, size); }

    bool IsAlive() const { return m_Control->alive; }
    ControlBlock* GetControlBlock() const { return m_Control; }

  protected:
    Entity() : m_Control(new ControlBlock{this}) {}
    // Marks the entity as destroyed, which makes every Ref to it null. FreeBuried() frees its memory once
    // there is no Keep left.
    void Bury();

  private:
    friend void FreeBuried();
    ControlBlock* m_Control;
};

void ReleaseHolder(ControlBlock* control);
void ReleaseKeeper(ControlBlock* control);
[[noreturn]] void FailOnEmptyRef(const char* use, bool wasDestroyed);
void FreeBuried();  // called once a frame, when no method of an entity is running

// Points at an object or component without owning it. It becomes null when the target is destroyed; using a
// null Ref logs an error and ends the program. T may be an incomplete type.
template <class T>
class Ref {
  public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* target) : m_Target(target), m_Control(target ? target->GetControlBlock() : nullptr) { Hold(); }
    Ref(const Ref& other) : m_Target(other.m_Target), m_Control(other.m_Control) { Hold(); }
    Ref(Ref&& other) noexcept
        : m_Target(std::exchange(other.m_Target, nullptr)),
          m_Control(std::exchange(other.m_Control, nullptr)) {}
    template <class U, class = std::enable_if_t<std::is_convertible_v<U*, T*>>>
    Ref(const Ref<U>& other) : Ref(other.Get()) {}
    ~Ref() {
        if (m_Control) ReleaseHolder(m_Control);
    }
    Ref& operator=(Ref other) noexcept {
        std::swap(m_Target, other.m_Target);
        std::swap(m_Control, other.m_Control);
        return *this;
    }

    T* Get() const { return m_Control && m_Control->alive ? m_Target : nullptr; }
    T* operator->() const { return &**this; }
    T& operator*() const {
        if (!Get()) FailOnEmptyRef(__PRETTY_FUNCTION__, m_Control != nullptr);
        return *m_Target;
    }
    explicit operator bool() const { return Get() != nullptr; }
    operator T*() const { return Get(); }  // also makes comparisons work

  private:
    void Hold() {
        if (m_Control) m_Control->holders++;
    }

    T* m_Target = nullptr;
    ControlBlock* m_Control = nullptr;
};

// Like Ref, but the fields of a destroyed target can still be read: its memory is freed only when the last
// Keep is gone. By then it has no parent, and gets no more calls.
template <class T>
class Keep {
  public:
    Keep() = default;
    Keep(T* target) : m_Target(target), m_Control(target ? target->GetControlBlock() : nullptr) { Hold(); }
    Keep(const Keep& other) : m_Target(other.m_Target), m_Control(other.m_Control) { Hold(); }
    Keep(Keep&& other) noexcept
        : m_Target(std::exchange(other.m_Target, nullptr)),
          m_Control(std::exchange(other.m_Control, nullptr)) {}
    ~Keep() {
        if (m_Control) ReleaseKeeper(m_Control);
    }
    Keep& operator=(Keep other) noexcept {
        std::swap(m_Target, other.m_Target);
        std::swap(m_Control, other.m_Control);
        return *this;
    }

    T* Get() const { return m_Target; }  // also if the target is destroyed
    T* operator->() const { return m_Target; }
    T& operator*() const { return *m_Target; }
    explicit operator bool() const { return m_Target != nullptr; }
    bool IsAlive() const { return m_Control && m_Control->alive; }
    friend bool operator==(const Keep& a, const Keep& b) { return a.m_Target == b.m_Target; }

  private:
    void Hold() {
        if (!m_Control) return;
        m_Control->holders++;
        m_Control->keepers++;
    }

    T* m_Target = nullptr;
    ControlBlock* m_Control = nullptr;
};

}  // namespace engine
