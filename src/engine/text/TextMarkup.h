#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Color.h"

namespace engine {

// A part of a text with the same color, size and style. It ends where the next piece begins.
struct TextPiece {
    size_t begin = 0;  // index of its first byte in MarkedText::plain
    Color color;
    float scale = 1.0f;
    bool isBold = false;
    bool isUnderlined = false;
    // Index in MarkedText::links, or -1.
    int link = -1;
    std::string sprite;  // name of a symbol or picture; `plain` contains one special character in its place
};

// A text without its markup, and what the markup said.
struct MarkedText {
    std::string plain;
    // For each byte of `plain`, and for its end, the matching index in the original text.
    std::vector<int> sources;
    std::vector<TextPiece> pieces;
    std::vector<std::string> links;
};

MarkedText ReadMarkup(std::string_view text, Color color, bool isBold);
// For players' texts inside of a text with markup: replaces "<" by "<lt>", so that they are shown exactly as
// they were typed.
std::string EscapeMarkup(std::string_view text);
// Returns the whole text as one piece, in which "<b>" is shown like any other characters.
MarkedText AsLiteralText(std::string_view text, Color color, bool isBold);

}  // namespace engine
