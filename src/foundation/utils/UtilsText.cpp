/*
 * Edits, filters and creates texts in UTF-8. Where the kind of a character matters, the text is
 * decoded first, and the original bytes of what is kept are copied. DecodeFromUtf8 works in UTF-16
 * instead and hands each backslash to ReadEscape, whose helpers move the shared index past what
 * they read. The word functions and the filters for file names compare single bytes, which works
 * because ASCII characters never occur inside a longer UTF-8 sequence.
 */
#include <unicode/uchar.h>
#include <unicode/unistr.h>
#include <unicode/utf8.h>

#include <random>
#include <stdexcept>

#include "foundation/utils/Utils.h"

// The functions of Utils.h for texts.

namespace {

// Calls visit(character, its bytes) for each character of a UTF-8 text.
template <class Visit>
void ForEachCharacter(std::string_view text, Visit visit) {
    for (size_t i = 0; i < text.size();) {
        const size_t start = i;
        UChar32 character = 0;
        // Moves `i` on by at least one byte even in malformed text, so the loop ends. Broken bytes
        // arrive as U+FFFD, together with the original bytes.
        U8_NEXT_OR_FFFD(text.data(), i, text.size(), character);
        visit(character, text.substr(start, i - start));
    }
}

bool IsWordCharacter(UChar32 character) {
    // Letters, decimal digits, nonspacing marks and connecting punctuation such as the underscore.
    return U_GET_GC_MASK(character) & (U_GC_L_MASK | U_GC_ND_MASK | U_GC_MN_MASK | U_GC_PC_MASK);
}

// ReadHex, ReadOctal and ReadControl can read past the end if the text ends within an escape. There,
// UnicodeString returns 0xFFFF, which is no digit and no letter.
char16_t ReadHex(const icu::UnicodeString& text, int& i, int digits) {
    int value = 0;
    for (; digits > 0; --digits) {
        const int digit = u_digit(text[i++], 16);
        if (digit < 0) throw std::invalid_argument("too few hexadecimal digits in an escape");
        // For 0041 the value goes 0, 0, 4, 65, which is A. A character beyond 16 bits takes two
        // escapes, one for each surrogate.
        value = value * 16 + digit;
    }
    return static_cast<char16_t>(value);
}

char16_t ReadOctal(const icu::UnicodeString& text, int& i) {
    int value = 0;
    // Stops at three digits or at the first other character: \101 gives 1, 8, 65, which is A,
    // while \18 gives the character 1 and leaves the 8 as text.
    for (int digits = 0; digits < 3 && text[i] >= '0' && text[i] <= '7'; ++digits)
        value = value * 8 + text[i++] - '0';
    return value & 0xFF;  // \400 to \777 don't fit into a byte and wrap around
}

char16_t ReadControl(const icu::UnicodeString& text, int& i) {
    const char16_t letter = text[i++];
    // Lower case counts as upper case, so \ca and \cA both give 1, and \c[ gives 27.
    const int code = (letter >= 'a' && letter <= 'z' ? letter - 'a' + 'A' : letter) - '@';
    if (code < 0 || code >= ' ') throw std::invalid_argument("unknown control character in an escape");
    return static_cast<char16_t>(code);
}

// Decodes one escape sequence; `i` is the index after the backslash.
char16_t ReadEscape(const icu::UnicodeString& text, int& i) {
    constexpr std::string_view Letters = "abefnrtv", Codes = "\a\b\x1B\f\n\r\t\v";
    const char16_t c = text[i];
    // Comes before the index moves on, because the first octal digit is part of the number.
    if (c >= '0' && c <= '7') return ReadOctal(text, i);
    ++i;
    if (c == 'u') return ReadHex(text, i, 4);
    if (c == 'x') return ReadHex(text, i, 2);
    if (c == 'c') return ReadControl(text, i);
    // A letter and its code share an index: n is at 4 in both.
    for (size_t k = 0; k < Letters.size(); ++k)
        if (c == Letters[k]) return Codes[k];
    // Punctuation after a backslash stands for itself, so \. gives a dot, but unknown letters are
    // an error.
    if (IsWordCharacter(c)) throw std::invalid_argument("unknown escape");
    return c;
}

std::string Without(std::string text, std::string_view characters) {
    std::erase_if(text, [&](char c) { return characters.find(c) != std::string_view::npos; });
    return text;
}

}  // namespace

namespace Utils {

std::string ReplaceAll(std::string text, std::string_view part, std::string_view replacement) {
    // Continues behind the inserted text, so a replacement that contains `part` isn't replaced
    // again: a to aa ends after one pass.
    for (size_t i = 0; (i = text.find(part, i)) != std::string::npos; i += replacement.size())
        text.replace(i, part.size(), replacement);
    return text;
}

std::string Trim(std::string_view text) {
    const auto* bytes = reinterpret_cast<const uint8_t*>(text.data());
    const auto length = static_cast<int32_t>(text.size());
    // Both start at the end, so a text of nothing but white space becomes empty.
    int32_t begin = length, end = length;
    for (int32_t next = 0; next < length;) {
        const int32_t start = next;
        UChar32 character;
        U8_NEXT(bytes, next, length, character);
        // U8_NEXT gives a negative value for malformed bytes. They count as content and aren't
        // trimmed.
        if (character >= 0 && u_isUWhiteSpace(character)) continue;
        begin = std::min(begin, start);
        end = next;
    }
    return std::string(text.substr(begin, end - begin));
}

std::string GetFirstWord(std::string_view text) {
    return std::string(text.substr(0, text.find(' ')));
}

std::string StripFirstWord(std::string_view text) {
    // Without a space, find returns npos, and adding 1 wraps around to 0, so the whole text comes
    // back.
    return std::string(text.substr(text.find(' ') + 1));
}

std::string DecodeFromUtf8(std::string_view text) {
    const icu::UnicodeString source =
        icu::UnicodeString::fromUTF8(icu::StringPiece(text.data(), text.size()));
    icu::UnicodeString result;
    // Goes by UTF-16 units; surrogate pairs pass in two steps and join again in toUTF8String. A
    // lone backslash at the end is dropped.
    for (int i = 0; i < source.length();) {
        const char16_t c = source[i++];
        if (c != '\\')
            result += c;
        else if (i < source.length())
            result += ReadEscape(source, i);
    }
    std::string decoded;
    return result.toUTF8String(decoded);
}

std::string CleanInput(std::string_view text) {
    std::string clean;
    ForEachCharacter(text, [&](UChar32 character, std::string_view bytes) {
        if (character == '-' || IsWordCharacter(character)) clean += bytes;
    });
    return clean;
}

std::string GenerateCaseInsenstiveString(std::string_view input) {
    std::string result;
    ForEachCharacter(input, [&](UChar32 character, std::string_view bytes) {
        // Marks capitals, so that aB and Ab still differ when case is ignored: a_B and _Ab.
        if (u_charType(character) == U_UPPERCASE_LETTER) result += '_';
        result += bytes;
    });
    return result;
}

std::string GenerateRandomString(int length) {
    constexpr std::string_view Characters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789";
    std::random_device random;
    std::uniform_int_distribution<size_t> choice(0, Characters.size() - 1);
    std::string text;
    for (; length > 0; --length) text += Characters[choice(random)];
    return text;
}

std::string RemoveInvalidCharsFromFilename(std::string filename) {
    return Without(std::move(filename), "<>:\"/\\|?*");
}
std::string RemoveInvalidCharsFromPath(std::string directory) {
    // Colons and slashes stay, as a path needs them.
    return Without(std::move(directory), "<>;=,.|?*[]");
}

}  // namespace Utils
