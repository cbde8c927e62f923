#pragma once

#include <cstdint>
#include <type_traits>
#include <utility>

#include "engine/core/MemoryPool.h"

namespace engine {

class Entity;

// Shared by an entity and everyone who points at it. Exists until the last of them is gone, so it may outlive
// the entity.
struct ControlBlock {
    Entity* entity = nullptr;
    uint32_t refCount = 1;        // the entity itself, and every Ref and StrongRef
    uint32_t strongRefCount = 0;  // only the StrongRefs
    bool alive = true;
    bool isInUnfreedList = false;
    uint32_t copyMapIndex = 0;  // only meaningful while a CopyMap is in use

    static void* operator new(size_t size) { return AllocateFromPool(size); }
    static void operator delete(void* block, size_t size) { ReturnToPool(block, size); }
};

// Base of scene objects and components, which can be destroyed while others still point at them.
class Entity {
  public:
    Entity(const Entity&) = delete;
    Entity& operator=(const Entity&) = delete;
    virtual ~Entity();
    static void* operator new(size_t size) { return AllocateFromPool(size); }
    static void operator delete(void* block, size_t size) { ReturnToPool(block, size); }

    bool IsAlive() const { return m_Control->alive; }
    ControlBlock* GetControlBlock() const { return m_Control; }

  protected:
    Entity() : m_Control(new ControlBlock{this}) {}
    // Marks the entity as destroyed, which makes every Ref to it null. FreeDestroyed() frees its memory once
    // there is no StrongRef left.
    void MarkDestroyed();

  private:
    friend void FreeDestroyed();
    ControlBlock* m_Control;
};

void ReleaseRef(ControlBlock* control);
void ReleaseStrongRef(ControlBlock* control);
[[noreturn]] void FailOnEmptyRef(const char* use, bool wasDestroyed);
void FreeDestroyed();  // called once a frame, when no method of an entity is running

// Points at an object or component without owning it. It becomes null when the target is destroyed; using a
// null Ref logs an error and ends the program. T may be an incomplete type.
template <class T>
class Ref {
  public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* target) : m_Target(target), m_Control(target ? target->GetControlBlock() : nullptr) { AddRef(); }
    Ref(const Ref& other) : m_Target(other.m_Target), m_Control(other.m_Control) { AddRef(); }
    Ref(Ref&& other) noexcept
        : m_Target(std::exchange(other.m_Target, nullptr)),
          m_Control(std::exchange(other.m_Control, nullptr)) {}
    template <class U, class = std::enable_if_t<std::is_convertible_v<U*, T*>>>
    Ref(const Ref<U>& other) : Ref(other.Get()) {}
    ~Ref() {
        if (m_Control) ReleaseRef(m_Control);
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
    void AddRef() {
        if (m_Control) m_Control->refCount++;
    }

    T* m_Target = nullptr;
    ControlBlock* m_Control = nullptr;
};

// Like Ref, but the fields of a destroyed target can still be read: its memory is freed only when the last
// StrongRef is gone. By then it has no parent, and gets no more calls.
template <class T>
class StrongRef {
  public:
    StrongRef() = default;
    StrongRef(T* target) : m_Target(target), m_Control(target ? target->GetControlBlock() : nullptr) {
        AddRef();
    }
    StrongRef(const StrongRef& other) : m_Target(other.m_Target), m_Control(other.m_Control) { AddRef(); }
    StrongRef(StrongRef&& other) noexcept
        : m_Target(std::exchange(other.m_Target, nullptr)),
          m_Control(std::exchange(other.m_Control, nullptr)) {}
    ~StrongRef() {
        if (m_Control) ReleaseStrongRef(m_Control);
    }
    StrongRef& operator=(StrongRef other) noexcept {
        std::swap(m_Target, other.m_Target);
        std::swap(m_Control, other.m_Control);
        return *this;
    }

    T* Get() const { return m_Target; }  // also if the target is destroyed
    T* operator->() const { return m_Target; }
    T& operator*() const { return *m_Target; }
    explicit operator bool() const { return m_Target != nullptr; }
    bool IsAlive() const { return m_Control && m_Control->alive; }
    friend bool operator==(const StrongRef& a, const StrongRef& b) { return a.m_Target == b.m_Target; }

  private:
    void AddRef() {
        if (!m_Control) return;
        m_Control->refCount++;
        m_Control->strongRefCount++;
    }

    T* m_Target = nullptr;
    ControlBlock* m_Control = nullptr;
};

}  // namespace engine
