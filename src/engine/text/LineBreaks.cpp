#include "engine/text/LineBreaks.h"

#include <unicode/ubrk.h>

#include <algorithm>
#include <cctype>
#include <future>
#include <initializer_list>
#include <ranges>
#include <string_view>

#include "engine/core/Utf8.h"
#include "engine/core/Worker.h"
#include "engine/text/Texts.h"

namespace engine {
namespace {

UBreakIterator* Open(UBreakIteratorType type, const char* locale) {
    UErrorCode status = U_ZERO_ERROR;
    return ubrk_open(type, locale, nullptr, 0, &status);
}

// Finds the iterator's places in the text, and changes those that were `was` to `is`.
void Mark(std::vector<LineBreak>& breaks, UBreakIterator* iterator, const std::string& text, LineBreak was,
          LineBreak is) {
    UErrorCode status = U_ZERO_ERROR;
    UText* source = utext_openUTF8(nullptr, text.data(), static_cast<int64_t>(text.size()), &status);
    ubrk_setUText(iterator, source, &status);
    if (U_SUCCESS(status))
        for (int index = ubrk_next(iterator); index != UBRK_DONE; index = ubrk_next(iterator))
            if (breaks[static_cast<size_t>(index)] == was) breaks[static_cast<size_t>(index)] = is;
    utext_close(source);
}

std::string_view CharacterBefore(std::string_view text, size_t index) {
    size_t begin = index - 1;
    while (begin > 0 && !BeginsCharacter(text[begin])) begin--;
    return text.substr(begin, index - begin);
}

// Returns whether a character belongs to an alphabet or to Korean, judging by its first byte.
bool IsLetter(char byte) {
    const auto first = static_cast<uint8_t>(byte);
    return std::isalpha(first) || (first >= 0xC3 && first <= 0xDF) || (first >= 0xEA && first <= 0xED);
}

// Counts the letters up to the first other character.
int CountLetters(const auto& bytes) {
    int count = 0;
    for (const char byte : bytes) {
        if (!BeginsCharacter(byte)) continue;
        if (!IsLetter(byte)) break;
        count++;
    }
    return count;
}

// True for a place after a hyphen if there are fewer than 5 letters on one side of it. "peut-être" stays
// whole, "Workshop-Kampagne" can be broken.
bool CutsShortWordAtHyphen(std::string_view text, size_t index) {
    constexpr int LongPart = 5;
    return text[index - 1] == '-' &&
           (CountLetters(text.substr(index)) < LongPart ||
            CountLetters(text.substr(0, index - 1) | std::views::reverse) < LongPart);
}

bool IsOneOf(std::string_view character, std::string_view characters) {
    return characters.find(character) != std::string_view::npos;
}

bool BeginsWithOneOf(std::string_view text, std::initializer_list<std::string_view> words) {
    return std::ranges::any_of(words, [&](std::string_view word) { return text.starts_with(word); });
}

// Some words must not begin a line: in Japanese, a particle after a blank (as in 'F1' で) and auxiliary verbs
// such as いる in 見ている; in Chinese, particles such as 的.
bool BelongsToLineBefore(std::string_view text, size_t index) {
    const std::string_view rest = text.substr(index);
    if (Texts::Language() == "zh-CN") return IsOneOf(CutToCharacters(rest, 1), "的了吗呢吧");
    if (Texts::Language() != "ja") return false;
    return (text[index - 1] == ' ' && rest >= "ぁ" && rest < "゠") ||
           (IsOneOf(CharacterBefore(text, index), "てで") &&
            BeginsWithOneOf(rest,
                            {"いる", "いた", "いま", "いない", "いく", "きた", "くる", "くれ", "しま"}));
}

// ICU also finds breaks inside of phrases, such as between 予算 and 内 or between 押 and そう. So a phrase
// must also end with a particle, a verb ending or a punctuation mark.
bool EndsJapanesePhrase(std::string_view text, size_t index) {
    const std::string_view rest = text.substr(index), last = CharacterBefore(text, index);
    if (BelongsToLineBefore(text, index)) return false;
    if (IsOneOf(last, "をのはが 、。！？…：／・") || IsOneOf(CutToCharacters(rest, 1), "「『（(<"))
        return true;
    return IsOneOf(last, "にでともへてただかやるくいらなずむつうぐ") &&
           !BeginsWithOneOf(rest, {"て", "けど", "そう", "しく", "さい", "もしれ", "ぶっ", "ついで", "月"});
}

// ICU splits words that aren't in its dictionary into single characters, such as 关 and 卡, or 液压 and 杆.
// So a break counts as good between two words of several characters, after a punctuation mark and after 的.
// It counts as fair before a word of several characters.
LineBreak ChineseBreak(const std::vector<LineBreak>& breaks, std::string_view text, size_t index) {
    constexpr size_t Character = 3;  // bytes
    const auto isWithinWord = [&](size_t where) {
        return where < breaks.size() && breaks[where] == LineBreak::AsianWord;
    };
    const bool beginsLonger =
        isWithinWord(index + Character) || std::isalnum(static_cast<uint8_t>(text[index]));
    if (IsOneOf(CharacterBefore(text, index), "的了，。！？…：；、") ||
        (beginsLonger && isWithinWord(index - Character)))
        return LineBreak::Nothing;
    return beginsLonger ? LineBreak::AsianPhrase : LineBreak::Word;
}

// Returns what the break at `index` is worth after a closer look at the characters around it.
LineBreak RefineBreak(const std::vector<LineBreak>& breaks, std::string_view text, size_t index) {
    const LineBreak marked = breaks[index];
    if (marked == LineBreak::Letters || BelongsToLineBefore(text, index)) return LineBreak::Letters;
    if (CutsShortWordAtHyphen(text, index)) return LineBreak::Word;
    if (marked == LineBreak::AsianPhrase) {
        if (Texts::Language() == "zh-CN") return ChineseBreak(breaks, text, index);
        if (EndsJapanesePhrase(text, index)) return LineBreak::Nothing;
    }
    const bool isKoreanBlank = text[index - 1] == ' ' && Texts::Language() == "ko";
    return isKoreanBlank ? LineBreak::Nothing : marked;
}

}  // namespace

// Marks all possible breaks with `betweenWords`, which is what a break between two words is worth in this
// language. Then finds those in Asian texts that are better, and in the end all that are worse.
std::vector<LineBreak> FindLineBreaks(const std::string& text) {
    static UBreakIterator* const anywhere = Open(UBRK_LINE, "");
    const std::string& language = Texts::Language();
    const bool isJapanese = language == "ja", isChinese = language == "zh-CN", isKorean = language == "ko";
    const LineBreak betweenWords = isKorean                  ? LineBreak::Word
                                   : isJapanese || isChinese ? LineBreak::AsianWord
                                                             : LineBreak::Nothing;
    std::vector<LineBreak> breaks(text.size() + 1);
    Mark(breaks, anywhere, text, LineBreak::Letters, betweenWords);
    if (isJapanese) {
        static UBreakIterator* const phrases = Open(UBRK_LINE, "ja@lb=strict;lw=phrase");
        Mark(breaks, phrases, text, betweenWords, LineBreak::AsianPhrase);
    }
    if (isChinese) {
        static UBreakIterator* const words = Open(UBRK_WORD, "zh");
        Mark(breaks, words, text, betweenWords, LineBreak::AsianPhrase);
    }
    for (size_t index = 1; index < text.size(); index++) breaks[index] = RefineBreak(breaks, text, index);
    return breaks;
}

void ReadLineBreakDictionary() {
    static Worker worker;
    static const std::future<void> isRead = worker.Run([] {
        const std::string text = "日本語";
        std::vector<LineBreak> breaks(text.size() + 1);
        UBreakIterator* const words = Open(UBRK_WORD, "zh");
        Mark(breaks, words, text, LineBreak::Letters, LineBreak::AsianWord);
        ubrk_close(words);
    });
}

bool CutsWord(std::string_view text, size_t index) {
    return index > 0 && index < text.size() && IsLetter(text[index]) &&
           IsLetter(CharacterBefore(text, index)[0]);
}

bool CutsPhrase(std::string_view text, size_t index) {
    if (index == 0 || index >= text.size()) return false;
    return CutsWord(text, index) || CutsShortWordAtHyphen(text, index) ||
           (Texts::Language() == "ja" && !EndsJapanesePhrase(text, index));
}

}  // namespace engine
