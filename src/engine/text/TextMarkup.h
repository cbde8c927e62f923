#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Color.h"

namespace engine {

// A stretch of text that looks alike.
struct TextPiece {
    size_t begin = 0;  // bytes of the plain text
    Color color;
    float scale = 1.0f;
    bool isBold = false;
    bool isUnderlined = false;
    int link = -1;
    std::string sprite;  // stands in the text as one "object" character
};

struct MarkedText {
    std::string plain;
    std::vector<int> sources;  // for each byte of it, and its end, the byte in the marked text
    std::vector<TextPiece> pieces;
    std::vector<std::string> links;
};

MarkedText ReadMarkup(std::string_view text, Color color, bool isBold);
// For a stranger's words inside a marked text: "<" becomes "<lt>", so they are read as they were written.
std::string EscapeMarkup(std::string_view text);
MarkedText WithoutMarkup(std::string_view text, Color color, bool isBold);

}  // namespace engine
