#pragma once

#include <algorithm>
#include <string_view>

namespace engine {

// Returns whether a byte of a UTF-8 text is the first byte of a character.
constexpr bool BeginsCharacter(char byte) {
    return (byte & 0xC0) != 0x80;
}

constexpr int CountCharacters(std::string_view text) {
    return static_cast<int>(std::ranges::count_if(text, BeginsCharacter));
}

// CutToCharacters and CutToBytes return the start of a text that is too long. They never cut a character in
// half.
constexpr std::string_view CutToCharacters(std::string_view text, int max) {
    for (size_t size = 0; size < text.size(); size++)
        if (BeginsCharacter(text[size]) && max-- == 0) return text.substr(0, size);
    return text;
}

constexpr std::string_view CutToBytes(std::string_view text, size_t max) {
    if (text.size() <= max) return text;
    while (max > 0 && !BeginsCharacter(text[max])) max--;
    return text.substr(0, max);
}

}  // namespace engine
