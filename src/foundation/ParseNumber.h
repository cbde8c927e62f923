#pragma once

#include <optional>
#include <string_view>

// Reads a decimal number as players type it, with "." before the decimals. Commas in the whole part are
// ignored. "nan" and "inf" are accepted, too. Returns nothing for any other text.
std::optional<float> ParseNumber(std::string_view text);

// Accepts only digits, with or without a sign.
std::optional<int> ParseWholeNumber(std::string_view text);
