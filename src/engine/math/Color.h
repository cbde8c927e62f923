#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace engine {

// A color with an opacity (alpha). Each channel goes from 0 to 1.
struct Color {
    float r = 0.0f;
    float g = 0.0f;
    float b = 0.0f;
    float a = 1.0f;

    constexpr Color() = default;
    constexpr Color(float r, float g, float b, float a = 1.0f) : r(r), g(g), b(b), a(a) {}

    static constexpr Color White() { return {1.0f, 1.0f, 1.0f}; }
    static constexpr Color Black() { return {0.0f, 0.0f, 0.0f}; }
    static constexpr Color Clear() { return {0.0f, 0.0f, 0.0f, 0.0f}; }
    static constexpr Color FromBytes(uint8_t r, uint8_t g, uint8_t b, uint8_t a = 255) {
        return {r / 255.0f, g / 255.0f, b / 255.0f, a / 255.0f};
    }
    // Reads "#RRGGBB" or "#RRGGBBAA"; the "#" may be missing. Returns false for any other text, and then
    // leaves `color` as it was.
    static bool TryParse(std::string_view text, Color& color);
    // Hue, saturation and value each go from 0 to 1.
    static Color FromHsv(float hue, float saturation, float value);
    void ToHsv(float& hue, float& saturation, float& value) const;

    constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
    std::string ToHex() const;           // six digits, without "#"
    std::string ToHexWithAlpha() const;  // eight digits, without "#"
    friend constexpr bool operator==(const Color&, const Color&) = default;
};

uint8_t ToByte(float channel);  // from 0..1 to 0..255, clamped, halves rounded to the even neighbor
constexpr Color LerpUnclamped(Color a, Color b, float t) {
    return {a.r + (b.r - a.r) * t, a.g + (b.g - a.g) * t, a.b + (b.b - a.b) * t, a.a + (b.a - a.a) * t};
}
constexpr Color Lerp(Color a, Color b, float t) {
    return LerpUnclamped(a, b, t < 0.0f ? 0.0f : t > 1.0f ? 1.0f : t);
}

}  // namespace engine
