#pragma once

#include <optional>
#include <string_view>

// A decimal number as players type it, "." before the decimals and "," between thousands wherever they stand.
// None for anything else; a text may say "nan" or "inf".
std::optional<float> ParseNumber(std::string_view text);

// Digits alone, with or without a sign.
std::optional<int> ParseWholeNumber(std::string_view text);
