/*
 * Turns typed text into numbers with std::from_chars, which ignores the system's locale, and
 * rejects text that isn't used up completely.
 */
#include "foundation/ParseNumber.h"

#include <charconv>
#include <string>

std::optional<float> ParseNumber(std::string_view text) {
    // std::from_chars accepts only a minus sign.
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    // Commas are dropped only before the first ".", "e" or "E": "1,234.5" becomes "1234.5", but
    // "1.2,3" keeps its comma and is rejected.
    const std::string_view whole = text.substr(0, text.find_first_of(".eE"));
    std::string digits;
    for (const char c : whole)
        if (c != ',') digits += c;
    digits += text.substr(whole.size());
    float value = 0.0f;
    const char* end = digits.data() + digits.size();
    const auto [stop, error] = std::from_chars(digits.data(), end, value);
    if (error != std::errc() || stop != end) return std::nullopt;
    return value;
}

std::optional<int> ParseWholeNumber(std::string_view text) {
    if (text.starts_with('+')) text.remove_prefix(1);
    int number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // A number too large for int also sets the error.
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    return number;
}
