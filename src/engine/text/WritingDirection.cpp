/*
 * Runs ICU's bidirectional algorithm on a UTF-16 copy of UTF-8 text and returns the levels by
 * byte. The copy has one unit for each byte, so levels need no conversion of indices. Text without
 * right-to-left letters skips the algorithm and gives an empty result.
 */
#include "engine/text/WritingDirection.h"

#include <unicode/ubidi.h>
#include <unicode/utf16.h>
#include <unicode/utf8.h>

#include <memory>
#include <string>

namespace engine {
namespace {

// Has no direction of its own, so it can fill gaps without changing its neighbors' order.
constexpr char16_t Invisible = u'\u200B';

// These characters turn whatever follows them, up to another one that a stranger's name may lack. So they
// have no effect here.
bool TurnsText(UChar32 character) {
    return (character >= 0x202A && character <= 0x202E) || (character >= 0x2066 && character <= 0x2069);
}

bool IsRightToLeftLetter(UChar32 character) {
    // The Hebrew block starts here, and no letter before it runs from right to left.
    constexpr UChar32 First = 0x590;
    if (character < First) return false;
    const UCharDirection direction = u_charDirection(character);
    return direction == U_RIGHT_TO_LEFT || direction == U_RIGHT_TO_LEFT_ARABIC;
}

}  // namespace

std::vector<WritingDirection> FindWritingDirections(std::string_view text, bool isByPlayer) {
    const auto size = static_cast<int32_t>(text.size());
    std::u16string letters(text.size(), Invisible);  // as long as the text, so that indices are the same
    bool hasRightToLeft = false;
    for (int32_t i = 0; i < size;) {
        auto place = static_cast<size_t>(i);
        UChar32 character = 0;
        U8_NEXT(text.data(), i, size, character);
        if (character < 0 || TurnsText(character)) continue;
        // This always fits: a Hebrew letter has 2 bytes and fills 1 unit, an emoji has 4 bytes and
        // fills 2. The rest stay Invisible.
        U16_APPEND_UNSAFE(letters, place, character);
        hasRightToLeft = hasRightToLeft || IsRightToLeftLetter(character);
    }
    if (!hasRightToLeft) return {};

    const std::unique_ptr<UBiDi, decltype(&ubidi_close)> order(ubidi_open(), ubidi_close);
    UErrorCode status = U_ZERO_ERROR;
    // ICU keeps a pointer to `letters` rather than a copy, so they have to outlive `order`.
    ubidi_setPara(order.get(), letters.data(), size, isByPlayer ? UBIDI_DEFAULT_LTR : UBIDI_LTR, nullptr,
                  &status);
    const UBiDiLevel* const levels = ubidi_getLevels(order.get(), &status);
    if (U_FAILURE(status)) return {};
    std::vector<WritingDirection> directions(text.size());
    for (int32_t i = 0; i < ubidi_countParagraphs(order.get()); i++) {
        int32_t begin = 0, end = 0;
        UBiDiLevel paragraphLevel = 0;
        ubidi_getParagraphByIndex(order.get(), i, &begin, &end, &paragraphLevel, &status);
        // A Hebrew word in an English paragraph gets {1, 0}.
        for (; begin < end; begin++) directions[static_cast<size_t>(begin)] = {levels[begin], paragraphLevel};
    }
    return directions;
}

}  // namespace engine
