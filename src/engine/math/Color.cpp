#include "engine/math/Color.h"

#include <algorithm>
#include <bit>
#include <cmath>

#include "engine/math/Numbers.h"

namespace engine {
namespace {

int HexDigit(char c) {
    if (c >= '0' && c <= '9') return c - '0';
    if (c >= 'a' && c <= 'f') return c - 'a' + 10;
    if (c >= 'A' && c <= 'F') return c - 'A' + 10;
    return -1;
}

void AppendHex(std::string& text, float channel) {
    constexpr char Digits[] = "0123456789ABCDEF";
    const uint8_t byte = ToByte(channel);
    text += Digits[byte >> 4];
    text += Digits[byte & 15];
}

}  // namespace

uint8_t ToByte(float channel) {
    // This is 1.5 * 2^23. A float of that size has no bits for a fraction, so the sum is rounded to an
    // integer, which then stands in its lowest bits.
    constexpr float Large = 12582912.0f;
    return static_cast<uint8_t>(std::bit_cast<uint32_t>(Clamp01(channel) * 255.0f + Large));
}

bool Color::TryParse(std::string_view text, Color& color) {
    if (text.starts_with('#')) text.remove_prefix(1);
    if (text.size() != 6 && text.size() != 8) return false;
    uint8_t bytes[4] = {0, 0, 0, 255};
    for (size_t i = 0; i < text.size() / 2; i++) {
        const int high = HexDigit(text[2 * i]);
        const int low = HexDigit(text[2 * i + 1]);
        if (high < 0 || low < 0) return false;
        bytes[i] = static_cast<uint8_t>(high * 16 + low);
    }
    color = FromBytes(bytes[0], bytes[1], bytes[2], bytes[3]);
    return true;
}

Color Color::FromHsv(float hue, float saturation, float value) {
    // While the hue goes round, each channel rises, stays high, falls and stays low. The offsets place the
    // three channels a third of the circle apart.
    const auto channel = [&](float offset) {
        const float k = std::fmod(offset + hue * 6.0f, 6.0f);
        return value - value * saturation * Clamp01(std::min(k, 4.0f - k));
    };
    return {channel(5.0f), channel(3.0f), channel(1.0f)};
}

void Color::ToHsv(float& hue, float& saturation, float& value) const {
    value = std::max({r, g, b});
    const float range = value - std::min({r, g, b});
    saturation = value > 0.0f ? range / value : 0.0f;
    hue = 0.0f;
    if (range <= 0.0f) return;
    if (value == r)
        hue = (g - b) / range;
    else if (value == g)
        hue = 2.0f + (b - r) / range;
    else
        hue = 4.0f + (r - g) / range;
    hue = hue < 0.0f ? hue / 6.0f + 1.0f : hue / 6.0f;
}

std::string Color::ToHex() const {
    std::string text;
    AppendHex(text, r);
    AppendHex(text, g);
    AppendHex(text, b);
    return text;
}

std::string Color::ToHexWithAlpha() const {
    std::string text = ToHex();
    AppendHex(text, a);
    return text;
}

}  // namespace engine
