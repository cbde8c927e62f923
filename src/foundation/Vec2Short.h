#pragma once

#include <compare>
#include <cstdint>

namespace Common::Math {

// Two small numbers that can be packed into one key: x in the low 16 bits, y in the high ones.
struct Vec2Short {
    int16_t x = 0;
    int16_t y = 0;

    static const Vec2Short zero;

    static constexpr Vec2Short FromKey(int32_t key) {
        return {static_cast<int16_t>(key), static_cast<int16_t>(key >> 16)};
    }
    constexpr int32_t key() const {
        return static_cast<int32_t>(static_cast<uint32_t>(y) << 16 | static_cast<uint16_t>(x));
    }

    friend constexpr bool operator==(Vec2Short, Vec2Short) = default;
    // Compares the keys, so a negative x comes after all positive ones.
    friend constexpr std::strong_ordering operator<=>(Vec2Short a, Vec2Short b) {
        return a.key() <=> b.key();
    }
};

inline constexpr Vec2Short Vec2Short::zero{};

}  // namespace Common::Math
