#include "engine/text/LineBreaks.h"

#include <unicode/ubrk.h>

#include <algorithm>
#include <array>
#include <cctype>
#include <string_view>

#include "engine/core/Utf8.h"
#include "engine/text/Texts.h"

namespace engine {
namespace {

UBreakIterator* OpenLineBreaks(const char* locale) {
    UErrorCode status = U_ZERO_ERROR;
    return ubrk_open(UBRK_LINE, locale, nullptr, 0, &status);
}

void Mark(std::vector<LineBreak>& breaks, UBreakIterator* iterator, const std::string& text, LineBreak what) {
    UErrorCode status = U_ZERO_ERROR;
    UText* source = utext_openUTF8(nullptr, text.data(), static_cast<int64_t>(text.size()), &status);
    ubrk_setUText(iterator, source, &status);
    if (U_SUCCESS(status))
        for (int place = ubrk_next(iterator); place != UBRK_DONE; place = ubrk_next(iterator))
            breaks[static_cast<size_t>(place)] = what;
    utext_close(source);
}

std::string_view CharacterBefore(std::string_view text, size_t place) {
    size_t begin = place - 1;
    while (begin > 0 && !BeginsCharacter(text[begin])) begin--;
    return text.substr(begin, place - begin);
}

// Of an alphabet or of Korean, by its first byte.
bool IsLetter(std::string_view character) {
    const auto first = static_cast<uint8_t>(character[0]);
    return std::isalpha(first) || (first >= 0xC3 && first <= 0xD4) || (first >= 0xEA && first <= 0xED);
}

// The dictionary also parts 予算 from 内 and 押 from そう. A phrase ends with a particle, an ending or a
// mark.
bool EndsJapanesePhrase(std::string_view text, size_t place) {
    constexpr std::string_view Ends = "はがをにでともへのてただるくいらなずむつうぐ 、。！？…：／・";
    constexpr std::array<std::string_view, 5> Continue = {"て", "けど", "そう", "しく", "さい"};
    constexpr std::string_view Opening = "「『（(<";
    const std::string_view rest = text.substr(place);
    if (Opening.find(CutToCharacters(rest, 1)) != std::string_view::npos) return true;
    return Ends.find(CharacterBefore(text, place)) != std::string_view::npos &&
           std::ranges::none_of(Continue, [&](std::string_view word) { return rest.starts_with(word); });
}

}  // namespace

std::vector<LineBreak> FindLineBreaks(const std::string& text) {
    static UBreakIterator* const anywhere = OpenLineBreaks("");
    static UBreakIterator* const japaneseWords = OpenLineBreaks("ja@lb=strict;lw=phrase");
    const bool isKorean = Texts::Language() == "ko", isJapanese = Texts::Language() == "ja";
    std::vector<LineBreak> breaks(text.size() + 1);
    Mark(breaks, anywhere, text,
         isKorean     ? LineBreak::KoreanWord
         : isJapanese ? LineBreak::JapaneseWord
                      : LineBreak::Nothing);
    if (isJapanese) Mark(breaks, japaneseWords, text, LineBreak::JapanesePhrase);
    for (size_t place = 1; place < text.size(); place++)
        if ((breaks[place] == LineBreak::KoreanWord && text[place - 1] == ' ') ||
            (breaks[place] == LineBreak::JapanesePhrase && EndsJapanesePhrase(text, place)))
            breaks[place] = LineBreak::Nothing;
    return breaks;
}

bool CutsWord(std::string_view text, size_t place) {
    return place > 0 && place < text.size() && IsLetter(text.substr(place)) &&
           IsLetter(CharacterBefore(text, place));
}

bool CutsPhrase(std::string_view text, size_t place) {
    return CutsWord(text, place) || (Texts::Language() == "ja" && place > 0 && place < text.size() &&
                                     !EndsJapanesePhrase(text, place));
}

}  // namespace engine
