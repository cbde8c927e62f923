#pragma once

#include <cstdint>

namespace Common::Math {

// Two small numbers packed into one, the other way round than in Vec2Short: x in the high 16 bits, y in the
// low ones. Nothing uses this at present.
struct Vec2UShort {
    uint32_t value = 0;

    constexpr Vec2UShort() = default;
    constexpr Vec2UShort(uint16_t x, uint16_t y) : value(static_cast<uint32_t>(x) << 16 | y) {}

    constexpr uint16_t x() const { return static_cast<uint16_t>(value >> 16); }
    constexpr uint16_t y() const { return static_cast<uint16_t>(value); }
    constexpr void SetX(uint16_t x) { *this = {x, y()}; }
    constexpr void SetY(uint16_t y) { *this = {x(), y}; }
    friend constexpr bool operator==(Vec2UShort, Vec2UShort) = default;
};

}  // namespace Common::Math
