#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// What a new line parts, from worst to best: Korean words and short ones with a hyphen, Japanese and Chinese
// words, phrases of these two. Most languages know little but the first and the last.
enum class LineBreak : uint8_t { Letters, Word, AsianWord, AsianPhrase, Nothing };

// For each byte of the text: what a line that begins there would part, in the current language.
std::vector<LineBreak> FindLineBreaks(const std::string& text);
// Whether a new line there cuts a word, or at least parts what a reader takes in at one glance.
bool CutsWord(std::string_view text, size_t place);
bool CutsPhrase(std::string_view text, size_t place);

}  // namespace engine
