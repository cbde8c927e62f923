#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

namespace engine {

// Arabic, Hebrew and some other scripts are written from right to left, but numbers and Latin words among
// them from left to right.
struct WritingDirection {
    uint8_t level = 0;  // how deeply a character is nested in text of changing direction
    uint8_t paragraphLevel = 0;
    // Odd levels run from right to left.
    bool IsRightToLeft() const { return level % 2 != 0; }
    bool IsInRightToLeftParagraph() const { return paragraphLevel % 2 != 0; }
};

// Returns the direction of each byte's character, or nothing if the whole text runs from left to right. A
// paragraph by a player takes the direction of its first letter. The game's own sentences begin on the left,
// whatever name comes first.
std::vector<WritingDirection> FindWritingDirections(std::string_view text, bool isByPlayer);

}  // namespace engine
