#pragma once

#include <cstddef>
#include <cstdint>

namespace engine {

// Random numbers for looks and sounds: small, fast, and the same on every machine. Everyone who needs random
// numbers has one of his own, so that nobody changes the sequence of another.
class Random {
  public:
    explicit Random(uint32_t seed = 1) : m_State(seed * 747796405u + 2891336453u) {}
    float Next() {  // from -1 to 1
        return static_cast<float>(Roll()) * (2.0f / 4294967296.0f) - 1.0f;
    }
    size_t Below(size_t count) { return Roll() % count; }

  private:
    uint32_t Roll() {
        m_State ^= m_State << 13;
        m_State ^= m_State >> 17;
        m_State ^= m_State << 5;
        return m_State;
    }

    uint32_t m_State;
};

}  // namespace engine
