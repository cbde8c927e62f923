#pragma once

#include <string_view>

namespace Utils {

// Whether a character of the text is missing from the game's letters and from those behind them.
bool StringNeedsSystemFont(std::string_view text);

}  // namespace Utils
