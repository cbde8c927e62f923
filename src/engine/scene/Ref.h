#pragma once

#include <cstdint>
#include <type_traits>
#include <utility>

namespace engine {

class Entity;

// What every holder of one object shares. It outlives the object for as long as someone points at it.
struct Life {
    Entity* entity = nullptr;
    uint32_t holders = 1;  // the object itself is the first
    uint32_t keepers = 0;
    bool alive = true;
    bool buried = false;  // waits for its memory to be freed
};

// The base of scene objects and components: what can be pointed at and destroyed.
class Entity {
  public:
    Entity(const Entity&) = delete;
    Entity& operator=(const Entity&) = delete;
    virtual ~Entity();

    bool IsAlive() const { return m_Life->alive; }
    Life* GetLife() const { return m_Life; }

  protected:
    Entity() : m_Life(new Life{this}) {}
    // From here on every Ref reads none. The memory goes once the running calls have returned and the last
    // Keep is gone.
    void Bury();

  private:
    friend void FreeBuried();
    Life* m_Life;
};

void ReleaseHolder(Life* life);
void ReleaseKeeper(Life* life);
[[noreturn]] void FailOnEmptyRef(const char* use, bool wasDestroyed);
void FreeBuried();  // once a frame, when no call into an object is running

// How anything points at an object or component that it does not own, also with a T that is only declared.
// Once the target is destroyed it tests and compares as none.
template <class T>
class Ref {
  public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* target) : m_Target(target), m_Life(target ? target->GetLife() : nullptr) { Hold(); }
    Ref(const Ref& other) : m_Target(other.m_Target), m_Life(other.m_Life) { Hold(); }
    Ref(Ref&& other) noexcept
        : m_Target(std::exchange(other.m_Target, nullptr)), m_Life(std::exchange(other.m_Life, nullptr)) {}
    template <class U, class = std::enable_if_t<std::is_convertible_v<U*, T*>>>
    Ref(const Ref<U>& other) : Ref(other.Get()) {}
    ~Ref() {
        if (m_Life) ReleaseHolder(m_Life);
    }
    Ref& operator=(Ref other) noexcept {
        std::swap(m_Target, other.m_Target);
        std::swap(m_Life, other.m_Life);
        return *this;
    }

    T* Get() const { return m_Life && m_Life->alive ? m_Target : nullptr; }
    T* operator->() const { return &**this; }
    T& operator*() const {
        if (!Get()) FailOnEmptyRef(__PRETTY_FUNCTION__, m_Life != nullptr);
        return *m_Target;
    }
    explicit operator bool() const { return Get() != nullptr; }
    operator T*() const { return Get(); }  // comparisons work through this, too

  private:
    void Hold() {
        if (m_Life) m_Life->holders++;
    }

    T* m_Target = nullptr;
    Life* m_Life = nullptr;
};

// For who must read the fields of a destroyed object a little longer: the C++ object stays, detached and
// silent, until the last Keep goes.
template <class T>
class Keep {
  public:
    Keep() = default;
    Keep(T* target) : m_Target(target), m_Life(target ? target->GetLife() : nullptr) { Hold(); }
    Keep(const Keep& other) : m_Target(other.m_Target), m_Life(other.m_Life) { Hold(); }
    Keep(Keep&& other) noexcept
        : m_Target(std::exchange(other.m_Target, nullptr)), m_Life(std::exchange(other.m_Life, nullptr)) {}
    ~Keep() {
        if (m_Life) ReleaseKeeper(m_Life);
    }
    Keep& operator=(Keep other) noexcept {
        std::swap(m_Target, other.m_Target);
        std::swap(m_Life, other.m_Life);
        return *this;
    }

    T* Get() const { return m_Target; }  // also when it is destroyed
    T* operator->() const { return m_Target; }
    T& operator*() const { return *m_Target; }
    explicit operator bool() const { return m_Target != nullptr; }
    bool IsAlive() const { return m_Life && m_Life->alive; }
    friend bool operator==(const Keep& a, const Keep& b) { return a.m_Target == b.m_Target; }

  private:
    void Hold() {
        if (!m_Life) return;
        m_Life->holders++;
        m_Life->keepers++;
    }

    T* m_Target = nullptr;
    Life* m_Life = nullptr;
};

}  // namespace engine
