#include "foundation/NumberFormat.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace {

// A float is exact to about 7 digits; further ones would show its rounding error.
constexpr int SignificantDigits = 7;

// Rounds to the first `kept` digits. The result has one digit more if the rounding carries over, as from 99
// to 100.
std::string RoundDigits(std::string digits, int kept) {
    if (kept >= SignificantDigits) return digits.append(kept - SignificantDigits, '0');
    const bool up = kept >= 0 && digits[kept] >= '5';
    digits.resize(std::max(kept, 0));
    if (!up) return digits;
    size_t i = digits.size();
    while (i > 0 && digits[i - 1] == '9') digits[--i] = '0';
    if (i == 0) return "1" + digits;
    ++digits[i - 1];
    return digits;
}

}  // namespace

std::string FormatDecimals(float value, int decimals) {
    if (std::isnan(value)) return "NaN";
    if (std::isinf(value)) return value < 0.0f ? "-Infinity" : "Infinity";

    char text[32];
    // Writes the number like this: 1.234567e+01.
    const char* end =
        std::to_chars(text, text + sizeof text, std::fabs(value), std::chars_format::scientific, 6).ptr;
    int exponent = 0;
    std::from_chars(text + 9 + (text[9] == '+'), end, exponent);

    std::string digits = text[0] + std::string(text + 2, SignificantDigits - 1);
    digits = RoundDigits(std::move(digits), exponent + 1 + decimals);
    const int missing = decimals + 1 - static_cast<int>(digits.size());
    if (missing > 0) digits.insert(0, missing, '0');
    const bool negative = value < 0.0f && digits.find_first_not_of('0') != std::string::npos;
    if (decimals > 0) digits.insert(digits.size() - decimals, 1, '.');
    return negative ? "-" + digits : digits;
}
