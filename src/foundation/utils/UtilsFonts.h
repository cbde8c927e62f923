#pragma once

#include <string_view>

namespace Utils {

// Returns true if the game's fonts and their fallbacks lack any character of the text.
bool StringNeedsSystemFont(std::string_view text);

}  // namespace Utils
