#pragma once

#include <algorithm>
#include <cstdint>
#include <stdexcept>
#include <utility>
#include <vector>

#include "engine/core/Assert.h"

// The growable array of the physics' inner loops. Shrinking or clearing the list keeps the values in its
// storage, so a list that is refilled in every step stops allocating, and growing it again brings the old
// values back.
template <class T>
class FastList {
  public:
    explicit FastList(int16_t capacity = 16) : m_Slots(capacity) {}
    FastList(FastList&& other) noexcept
        : m_Slots(std::move(other.m_Slots)), m_Size(std::exchange(other.m_Size, 0)) {}
    FastList& operator=(FastList&& other) noexcept {
        m_Slots = std::move(other.m_Slots);
        m_Size = std::exchange(other.m_Size, 0);
        return *this;
    }

    int Count() const { return m_Size; }
    int Capacity() const { return static_cast<int>(m_Slots.size()); }
    T* Data() { return m_Slots.data(); }
    const T* Data() const { return m_Slots.data(); }
    T* begin() { return Data(); }
    T* end() { return Data() + m_Size; }
    const T* begin() const { return Data(); }
    const T* end() const { return Data() + m_Size; }

    // The index may lie beyond Count(), up to Capacity().
    T& operator[](int index) {
        CheckSlot(index);
        return m_Slots[index];
    }
    const T& operator[](int index) const {
        CheckSlot(index);
        return m_Slots[index];
    }

    // On an empty list this also resets all slots to T().
    void SetCapacity(int newCapacity) {
        if (m_Size == 0) m_Slots.clear();
        SetCapacityMore(newCapacity);
    }
    // Like SetCapacity, but keeps the old values in the slots of an empty list.
    void SetCapacityMore(int newCapacity) {
        m_Slots.resize(newCapacity);
        m_Size = std::min(m_Size, newCapacity);
    }
    // Without an explicit extra, the new capacity is the multiple of 16 that lies 17 to 32 above the request.
    void Reserve(int minCapacity, int additionalCapacityIfReallocating = -1) {
        if (Capacity() >= minCapacity) return;
        const int extra = additionalCapacityIfReallocating;
        SetCapacity(minCapacity + (extra >= 0 ? extra : 32 - minCapacity % 16));
    }
    // Like Reserve, but keeps the old values in the slots of an empty list.
    void ReserveMore(int minCapacity, int additionalCapacityIfReallocating) {
        if (Capacity() < minCapacity) SetCapacityMore(minCapacity + additionalCapacityIfReallocating);
    }
    void SetSize(int newSize, int additionalCapacityIfReallocating = -1) {
        Reserve(newSize, additionalCapacityIfReallocating);
        m_Size = newSize;
    }
    void Clear() { m_Size = 0; }

    void Add(const T& element) {
        if (m_Size < Capacity()) {
            m_Slots[m_Size++] = element;
            return;
        }
        T copy = element;  // the element may lie in the storage that SetCapacity replaces
        SetCapacity(std::max(16, 2 * m_Size));
        m_Slots[m_Size++] = std::move(copy);
    }
    // Like Add, but never grows: the caller has reserved the room.
    void Add_Unchecked(const T& element) {
        (*this)[m_Size] = element;
        ++m_Size;
    }

    // Remove_Slow and RemoveAt_Slow keep the order of the other elements.
    bool Remove_Slow(const T& element) {
        const T* found = std::find(begin(), end(), element);
        if (found == end()) return false;
        RemoveAt_Slow(static_cast<int>(found - begin()));
        return true;
    }
    void RemoveAt_Slow(int index) {
        ASSERT(index >= 0 && index < m_Size);
        std::move(begin() + index + 1, end(), begin() + index);
        --m_Size;
    }

    // RemoveAtAndSwap and RemoveAtAndSwap_Faster_Unchecked fill the gap with the last element, and return
    // that element: the first one as a copy, the second one as a reference into the list.
    T RemoveAtAndSwap(int removeIndex) { return RemoveAtAndSwap_Faster_Unchecked(removeIndex); }
    T& RemoveAtAndSwap_Faster_Unchecked(int removeIndex) {
        ASSERT(removeIndex >= 0 && removeIndex < m_Size);
        --m_Size;
        return m_Slots[removeIndex] = m_Slots[m_Size];
    }

  private:
    void CheckSlot(int index) const {
        if (static_cast<size_t>(index) >= m_Slots.size())
            throw std::out_of_range("index outside the list's storage");
    }

    std::vector<T> m_Slots;
    int m_Size = 0;
};
