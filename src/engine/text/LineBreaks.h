#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// What belongs together but is separated by a line break, from worst to best: letters of a word; Korean
// words, or parts of a short word with a hyphen; Japanese and Chinese words; phrases in these two languages;
// nothing. Most other languages need only Letters and Nothing.
enum class LineBreak : uint8_t { Letters, Word, AsianWord, AsianPhrase, Nothing };

// Returns for each byte of the text what a line break before that byte separates, in the current language.
std::vector<LineBreak> FindLineBreaks(const std::string& text);
// Another thread reads the dictionary for Japanese and Chinese, which would delay the first frame with such a
// text. For moments when the player may choose his language.
void ReadLineBreakDictionary();
// Return whether a line break at `index` separates letters of a word, or words that are read as a unit.
bool CutsWord(std::string_view text, size_t index);
bool CutsPhrase(std::string_view text, size_t index);

}  // namespace engine
