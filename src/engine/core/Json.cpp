/*
 * Converts a tree of JSON values to and from two forms, text and compact bytes. Parse runs a
 * recursive reader over the text once, and ToText walks the finished tree and appends to one
 * string. ToBytes and FromBytes do the same with tagged bytes, through a writer and a reader that
 * must agree on the layout. Both readers return false at the first problem, which ends the whole
 * recursion, and the caller then gets a null value instead of half a tree. Numbers carry an
 * integer, a float and a double side by side, and both writers choose the one that loses nothing.
 */
#include "engine/core/Json.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdlib>
#include <cstring>
#include <limits>

#include "engine/core/Limits.h"

namespace engine {
namespace {

// Rounds towards zero.
int64_t TruncateToInteger(double value) {
    // A double can't hold 2^63 - 1, so this literal becomes 2^63 itself. That is one more than the
    // largest integer, which is why the comparison below includes equality. The cast at the end is
    // undefined for values out of range, so they must be caught first.
    constexpr double Limit = 9223372036854775807.0;
    if (std::isnan(value)) return 0;
    if (value >= Limit) return std::numeric_limits<int64_t>::max();
    if (value <= -Limit) return std::numeric_limits<int64_t>::min();
    return static_cast<int64_t>(value);
}

// -0.0 is a whole number, but an integer can't store its sign.
bool IsNegativeZero(double value) {
    // The comparison alone can't tell the two zeros apart, because 0.0 == -0.0 is true.
    return value == 0.0 && std::signbit(value);
}

// Returns the text of a number that needs special treatment, or null for any other number.
const char* SpecialNumber(double number) {
    if (number == std::numeric_limits<double>::infinity()) return "\"infinity\"";  // as in content files
    // Positive infinity has already returned, so this sees only NaN and negative infinity.
    if (!std::isfinite(number)) return "null";  // JSON can't write NaN or a negative infinity
    if (IsNegativeZero(number)) return "-0.0";  // "-0" would be read as an integer, which has no sign
    return nullptr;
}

// to_chars writes the shortest digits that read back as the same value of the same type. The type
// therefore matters: 0.1f gives 0.1, but the same value as a double gives 0.10000000149011612. The
// longest result, for a double, has 24 characters, so the buffer can't overflow.
template <class Number>
void AppendNumber(std::string& text, Number value) {
    char digits[40];
    const auto end = std::to_chars(digits, digits + sizeof digits, value).ptr;
    text.append(digits, end);
}

// Returns how many bytes the first character of a text has. If it isn't valid UTF-8, `isValid` becomes false,
// and the result is the number of bytes that could have begun a character, or 1.
size_t SizeOfCharacter(std::string_view text, bool& isValid) {
    // Reads behind the end give 0, which is no valid following byte. A character that is cut off
    // by the end of the text thus counts as invalid without a check of its own.
    const auto byte = [&](size_t i) { return i < text.size() ? static_cast<uint8_t>(text[i]) : 0; };
    const int first = byte(0);
    size_t wanted = 1;
    // The bytes 0x80 to 0xC1 and those above 0xF4 can't begin a character. They get 0, which the
    // size, being at least 1, never equals, so they end up as invalid.
    if (first >= 0x80) wanted = first < 0xC2 || first > 0xF4 ? 0 : first < 0xE0 ? 2 : first < 0xF0 ? 3 : 4;
    // The narrower limits for the second byte exclude forms that are longer than needed, halves of characters
    // and numbers above 0x10FFFF.
    int low = first == 0xE0 ? 0xA0 : first == 0xF0 ? 0x90 : 0x80;
    // For example, the bytes ED A0 80 would be half a character. A0 is above 9F, so the loop below
    // stops at once, and the result is 1 and invalid.
    int high = first == 0xED ? 0x9F : first == 0xF4 ? 0x8F : 0xBF;
    size_t size = 1;
    for (; size < wanted && byte(size) >= low && byte(size) <= high; size++) {
        // Only the second byte has narrower limits. The third and fourth may be anything from 0x80
        // to 0xBF.
        low = 0x80;
        high = 0xBF;
    }
    isValid = size == wanted;
    return size;
}

// The two strings run in parallel: the letter at an index is the escape for the character at the
// same index. A new pair must go to the same place in both, since reading and writing both rely on
// it.
constexpr std::string_view EscapedLetters = "\"\\bfnrt", EscapedCharacters = "\"\\\b\f\n\r\t";

// Stands for invalid UTF-8 and for half a character. These are no errors, because a single text must not keep
// all others from being read or saved.
constexpr std::string_view Replacement = "\uFFFD";

// Copies the value character by character. Characters from U+0080 on are written as they are, not
// as escapes.
void AppendQuoted(std::string& text, std::string_view value) {
    text += '"';
    while (!value.empty()) {
        bool isValid = true;
        const size_t size = SizeOfCharacter(value, isValid);
        if (const size_t index = EscapedCharacters.find(value[0]); index != std::string_view::npos) {
            text.append("\\") += EscapedLetters[index];
        } else if (const auto code = static_cast<uint8_t>(value[0]); code < ' ') {
            constexpr std::string_view Digits = "0123456789abcdef";
            text.append("\\u00").append({Digits[code / 16], Digits[code % 16]});
        } else {
            text += isValid ? value.substr(0, size) : Replacement;
        }
        // The size is at least 1 even for invalid bytes, so the loop always comes to an end.
        value.remove_prefix(size);
    }
    text += '"';
}

}  // namespace

// Reads a text in a single pass. Each Read function starts at the first character of its value and stops
// behind the last one, or returns false and sets `error`.
class JsonReader {
  public:
    // Keeps only a view of the text, which must outlive the reader.
    explicit JsonReader(std::string_view text)
        : m_Text(text), m_Next(text.data()), m_End(m_Next + text.size()) {
        if (text.starts_with("\xEF\xBB\xBF")) m_Next += 3;  // a mark that some editors put before UTF-8
    }
    std::string error;

    // Space is allowed around the value, but a second value or any other rest is an error.
    bool ReadAll(Json& root) {
        SkipSpace();
        if (!Read(root, 0)) return false;
        SkipSpace();
        return Peek() == '\0' || Fail("the text goes on after its end");
    }

  private:
    // A zero byte also ends the text.
    char Peek() const { return m_Next < m_End ? *m_Next : '\0'; }

    void SkipSpace() {
        while (m_Next < m_End && (*m_Next == ' ' || *m_Next == '\n' || *m_Next == '\t' || *m_Next == '\r'))
            m_Next++;
    }

    // Moves on only if the next character is the wanted one. Peek returns a zero at the end of the
    // text, so a wanted zero must be refused, or m_Next could move past m_End.
    bool Take(char wanted) {
        if (Peek() != wanted || wanted == '\0') return false;
        m_Next++;
        return true;
    }

    bool Fail(std::string_view what) {
        const std::string_view read = m_Text.substr(0, static_cast<size_t>(m_Next - m_Text.data()));
        const size_t line = 1 + static_cast<size_t>(std::ranges::count(read, '\n'));
        const size_t column = read.size() - (read.rfind('\n') + 1) + 1;  // npos + 1 is 0
        error = "line " + std::to_string(line) + ", column " + std::to_string(column) + ": ";
        error += what;
        return false;
    }

    // Chooses by the first character, so the caller must have skipped the space before it. The
    // value must be a new one, because lists and texts are appended to what it holds.
    bool Read(Json& value, int depth) {
        switch (Peek()) {
            case '{':
                return ReadMembers(value, depth);
            case '[':
                return ReadItems(value, depth);
            case '"':
                value.m_Kind = Json::Kind::Text;
                return ReadText(value.m_Text);
            case 't':
                return ReadWord("true", true, value);
            case 'f':
                return ReadWord("false", false, value);
            case 'n':
                return ReadWord("null", {}, value);
            default:
                return ReadNumber(value);
        }
    }

    // Doesn't look at what follows the word. In "truex" the word is taken, and the caller then
    // fails at the x.
    bool ReadWord(std::string_view word, Json meaning, Json& value) {
        if (!std::string_view(m_Next, m_End).starts_with(word)) return Fail("there is no value");
        m_Next += word.size();
        value = std::move(meaning);
        return true;
    }

    // Reads a list in brackets. `readOne` reads one of its items.
    template <class List, class ReadOne>
    bool ReadList(List& list, char end, int depth, ReadOne readOne) {
        // The outermost list has depth 0, so 200 lists can be nested. Each level is a recursive
        // call, and without a limit a text of nothing but brackets could use up the stack.
        if (depth >= Limits::JsonNesting) {
            error = Limits::JsonTooDeep;
            return false;
        }
        m_Next++;
        SkipSpace();
        // An empty list ends here. After a comma there is no such check, so a list like [1,] fails
        // when the next item is read.
        if (Take(end)) return true;
        list.reserve(4);  // most lists are short, and moving their values takes longer than reading them
        do {
            SkipSpace();
            if (!readOne()) return false;
            SkipSpace();
        } while (Take(','));
        return Take(end) || Fail(std::string("a comma or ") + end + " is missing");
    }

    // The reference from emplace_back stays valid during the recursive call, because the list
    // doesn't grow again until this item is complete.
    bool ReadItems(Json& list, int depth) {
        list.m_Kind = Json::Kind::Array;
        return ReadList(list.m_Items, ']', depth,
                        [&] { return Read(list.m_Items.emplace_back(), depth + 1); });
    }

    // A repeated key is kept as another member. Find returns the first of them.
    bool ReadMembers(Json& object, int depth) {
        object.m_Kind = Json::Kind::Object;
        return ReadList(object.m_Members, '}', depth, [&] {
            auto& [key, value] = object.m_Members.emplace_back();
            if (Peek() != '"') return Fail("a key in quotation marks is missing");
            if (!ReadText(key)) return false;
            SkipSpace();
            if (!Take(':')) return Fail("a colon is missing");
            SkipSpace();
            return Read(value, depth + 1);
        });
    }

    // Copies runs of plain characters in one piece and stops only for a quotation mark, a
    // backslash, a control character or a byte from 0x80 on. As signed numbers, those last bytes
    // are negative, so one comparison finds them together with the control characters.
    bool ReadText(std::string& text) {
        m_Next++;
        for (;;) {
            const char* const start = m_Next;
            while (m_Next < m_End && *m_Next != '"' && *m_Next != '\\' &&
                   static_cast<signed char>(*m_Next) >= ' ')
                m_Next++;
            text.append(start, static_cast<size_t>(m_Next - start));
            if (Take('"')) return true;
            // The test is for the real end and not for a zero byte, which goes on to ReadCharacter
            // and is refused there as a control character.
            if (m_Next == m_End) return Fail("a quotation mark is missing");
            if (Take('\\') ? !ReadEscape(text) : !ReadCharacter(text)) return false;
        }
    }

    // Reads a character of several bytes.
    bool ReadCharacter(std::string& text) {
        bool isValid = false;
        const size_t size = SizeOfCharacter({m_Next, m_End}, isValid);
        // The caller has dealt with quotation marks, backslashes and plain characters, so a valid
        // character of one byte can only be a control character here.
        if (size < 2 && isValid) return Fail("a character must be escaped");
        text += isValid ? std::string_view(m_Next, size) : Replacement;
        m_Next += size;
        return true;
    }

    // The backslash has been taken already. Whatever isn't one of the short escapes must be a u
    // with four digits, or ReadCode fails.
    bool ReadEscape(std::string& text) {
        const size_t index = EscapedLetters.find(Peek());
        if (index != std::string_view::npos || Peek() == '/') {
            text += Peek() == '/' ? '/' : EscapedCharacters[index];
            m_Next++;
            return true;
        }
        uint32_t code = 0, second = 0;  // a character beyond U+FFFF takes two escapes
        if (!ReadCode(code)) return false;
        const char* const next = m_Next;
        // Only a first half, D800 to DBFF, looks for a second one. `second` stays 0 otherwise, so
        // the next test also tells whether there was a pair.
        if (code >= 0xD800 && code < 0xDC00 && std::string_view(next, m_End).starts_with("\\u")) {
            m_Next++;
            if (!ReadCode(second)) return false;
        }
        if (second >= 0xDC00 && second < 0xE000) {
            AppendCharacter(text, 0x10000 + ((code - 0xD800) << 10) + (second - 0xDC00));
        } else if (code >= 0xD800 && code < 0xE000) {
            text += Replacement;
            m_Next = next;  // what follows the half is a character of its own
        } else {
            AppendCharacter(text, code);
        }
        return true;
    }

    // Reads the u and the four digits of an escaped character.
    bool ReadCode(uint32_t& code) {
        constexpr ptrdiff_t Digits = 4;
        if (!Take('u')) return Fail("there is no such escape sequence");
        const char* const end = m_Next + std::min(Digits, m_End - m_Next);
        if (std::from_chars(m_Next, end, code, 16).ptr - m_Next != Digits)
            return Fail("four hexadecimal digits are missing");
        m_Next = end;
        return true;
    }

    // Writes a number as UTF-8: the first byte has the length and the highest bits, and each
    // further byte has six bits. For example, 0x20AC becomes E2 82 AC. The callers never pass half
    // of a pair.
    static void AppendCharacter(std::string& text, uint32_t code) {
        const auto append = [&](uint32_t byte) { text += static_cast<char>(byte); };
        const auto appendSixBits = [&](int shift) { append(0x80 | (code >> shift & 0x3F)); };
        if (code < 0x80) return append(code);
        if (code < 0x800) {
            append(0xC0 | code >> 6);
        } else {
            if (code < 0x10000) {
                append(0xE0 | code >> 12);
            } else {
                append(0xF0 | code >> 18);
                appendSixBits(12);
            }
            appendSixBits(6);
        }
        appendSixBits(0);
    }

    // Returns false if there was no digit at all, so that callers can refuse texts like "1." and
    // "1e".
    bool SkipDigits() {
        const char* const start = m_Next;
        while (m_Next < m_End && *m_Next >= '0' && *m_Next <= '9') m_Next++;
        return m_Next > start;
    }

    // First finds the end of the number by the rules of JSON, then converts exactly that part.
    // from_chars alone would also accept forms that JSON doesn't have, such as "inf" or "1.".
    bool ReadNumber(Json& value) {
        const char* const start = m_Next;
        Take('-');
        // A leading zero stands alone. In "012" the number ends after the 0, and the caller fails
        // at the 1.
        if (!Take('0') && !SkipDigits()) return Fail("there is no value");
        bool isInteger = true;
        if (Take('.')) {
            isInteger = false;
            if (!SkipDigits()) return Fail("a digit is missing");
        }
        if (Take('e') || Take('E')) {
            isInteger = false;
            if (!Take('+')) Take('-');
            if (!SkipDigits()) return Fail("a digit is missing");
        }
        int64_t integer = 0;
        // A whole number that doesn't fit into 64 bits, such as 9223372036854775808, goes on as a
        // double.
        if (isInteger && std::from_chars(start, m_Next, integer).ec == std::errc()) {
            value = Json(integer);
            return true;
        }
        double number = 0.0;
        // When a number is out of range, from_chars leaves the 0.0 in place for 1e999 and 1e-999
        // alike. strtod returns infinity for the first, which is refused below, and a value at or
        // near zero for the second, which is accepted.
        if (std::from_chars(start, m_Next, number).ec != std::errc())
            number = std::strtod(std::string(start, m_Next).c_str(), nullptr);  // tells tiny from huge
        if (!std::isfinite(number)) return Fail("the number is too large");
        value = Json(number);
        // Converted directly from the text. A conversion by way of double would round twice and could miss
        // the nearest float.
        std::from_chars(start, m_Next, value.m_Single);
        return true;
    }

    // Kept whole so that Fail can count the lines up to m_Next.
    std::string_view m_Text;
    const char* m_Next;
    const char* m_End;
};

// Always exact in m_Integer. Beyond 2^53 the double may be rounded, and beyond 2^24 the float, so
// whole numbers are written from m_Integer.
Json::Json(int64_t value)
    : m_Kind(Kind::Number),
      m_IsInteger(true),
      m_Single(static_cast<float>(value)),
      m_Number(static_cast<double>(value)),
      m_Integer(value) {}

// The double holds any float exactly. A whole value such as 2.0f also counts as an integer and is
// written as 2.
Json::Json(float value) : Json(static_cast<double>(value)) {
    m_IsSingle = true;
    m_Single = value;
}

// A double can hold every whole number up to 9e15. Beyond that, a whole value may be a rounded one.
Json::Json(double value)
    : m_Kind(Kind::Number),
      m_IsInteger(std::trunc(value) == value && std::fabs(value) < 9e15),
      m_Single(static_cast<float>(value)),
      m_Number(value),
      m_Integer(TruncateToInteger(value)) {}

// Add doesn't change the kind. Items added to a default value would be stored, but Write would
// still give null, so an array has to begin here.
Json Json::NewArray() {
    Json json;
    json.m_Kind = Kind::Array;
    return json;
}

// Sets the kind for the same reason as NewArray, and lets an empty object differ from null.
Json Json::NewObject() {
    Json json;
    json.m_Kind = Kind::Object;
    return json;
}

// `error` is changed only on failure, so a caller can't take an old message in it as a sign that
// this call failed.
Json Json::Parse(std::string_view text, std::string& error) {
    Json root;
    JsonReader reader(text);
    if (reader.ReadAll(root)) return root;
    error = reader.error;
    return {};
}

const Json* Json::Find(std::string_view key) const {
    for (const Member& member : m_Members)
        if (member.first == key) return &member.second;
    return nullptr;
}

// All missing members share one null value, which has no members either. A chain like
// json["a"]["b"] therefore works even if "a" is missing, and the As functions then return their
// empty values.
const Json& Json::operator[](std::string_view key) const {
    static const Json none;
    const Json* found = Find(key);
    return found ? *found : none;
}

// A replaced member keeps its place in the order, and a new one goes to the end. If a key occurs
// several times, only the first is replaced, which is the one that Find returns.
void Json::Set(std::string_view key, Json value) {
    for (Member& member : m_Members) {
        if (member.first != key) continue;
        member.second = std::move(value);
        return;
    }
    Add(std::string(key), std::move(value));
}

// Eight plain values still fit on one line. A ninth, or a single array or object inside, even an
// empty one, breaks the list into lines.
bool Json::IsShort() const {
    constexpr size_t MaxOnOneLine = 8;
    const auto plain = [](const Json& json) { return !json.IsArray() && !json.IsObject(); };
    return m_Items.size() + m_Members.size() <= MaxOnOneLine && std::ranges::all_of(m_Items, plain) &&
           std::ranges::all_of(m_Members, [&](const Member& m) { return plain(m.second); });
}

// `depth` only sets the indentation. Each list decides for itself whether it is broken, so short
// lists can stand on one line inside a long one.
void Json::Write(std::string& text, int indent, int depth) const {
    switch (m_Kind) {
        case Kind::Null:
            text += "null";
            return;
        case Kind::Bool:
            text += m_Number != 0.0 ? "true" : "false";
            return;
        case Kind::Text:
            AppendQuoted(text, m_Text);
            return;
        case Kind::Number:
            // This comes before the integer test because -0.0 counts as an integer and would lose
            // its sign there.
            if (const char* special = SpecialNumber(m_Number))
                text += special;
            else if (m_IsInteger)
                AppendNumber(text, m_Integer);
            else if (m_IsSingle)
                AppendNumber(text, m_Single);
            else
                AppendNumber(text, m_Number);
            return;
        default:
            break;
    }
    const bool broken = indent > 0 && !IsShort();
    const auto newLine = [&](int level) {
        if (broken) text.append("\n").append(static_cast<size_t>(level) * indent, ' ');
    };
    // Empty before the first item, so that no comma comes before it. Later it is ", " for a list
    // on one line of an indented text, as in [1, 2], and "," without indentation, as in [1,2].
    const char* separator = "";
    const auto next = [&] {
        text += separator;
        separator = indent > 0 && !broken ? ", " : ",";
        newLine(depth + 1);
    };
    text += IsArray() ? '[' : '{';
    for (const Json& item : m_Items) {
        next();
        item.Write(text, indent, depth + 1);
    }
    for (const Member& member : m_Members) {
        next();
        AppendQuoted(text, member.first);
        text += indent > 0 ? ": " : ":";
        member.second.Write(text, indent, depth + 1);
    }
    // The closing bracket goes one level less deep than the items, in line with the start of the
    // list.
    if (!m_Items.empty() || !m_Members.empty()) newLine(depth);
    text += IsArray() ? ']' : '}';
}

std::string Json::ToText(int indent) const {
    std::string text;
    Write(text, indent, 0);
    if (indent > 0) text += '\n';
    return text;
}

namespace {

// The type of a value in the binary form, as its first byte.
enum class Tag : uint8_t { Null, False, True, Integer, Single, Double, Text, Array, Object };

// Writes a tag and then the content: a number in its raw bytes, a text as a size of 32 bits and
// its bytes, a list as a count of 32 bits and its items. Keys have no tag, since they can only be
// texts. For example, the text "ab" takes 1 + 4 + 2 = 7 bytes.
class BinaryWriter {
  public:
    std::vector<uint8_t> bytes;

    void Write(const Json& json) {
        switch (json.GetKind()) {
            case Json::Kind::Null:
                PutTag(Tag::Null);
                return;
            case Json::Kind::Bool:
                PutTag(json.AsBool() ? Tag::True : Tag::False);
                return;
            case Json::Kind::Text:
                PutTag(Tag::Text);
                PutText(json.AsText());
                return;
            case Json::Kind::Number:
                PutNumber(json);
                return;
            case Json::Kind::Array:
                PutTag(Tag::Array);
                Put(static_cast<uint32_t>(json.Items().size()));
                for (const Json& item : json.Items()) Write(item);
                return;
            case Json::Kind::Object:
                PutTag(Tag::Object);
                Put(static_cast<uint32_t>(json.Members().size()));
                for (const Json::Member& member : json.Members()) {
                    PutText(member.first);
                    Write(member.second);
                }
        }
    }

  private:
    // The byte is the position of the tag in the enumeration. Saved data keep these numbers, so a
    // new tag must go to the end.
    void PutTag(Tag tag) { bytes.push_back(static_cast<uint8_t>(tag)); }
    // Copies the bytes in the order of the processor, as Take does when reading.
    template <class Number>
    void Put(Number value) {
        uint8_t raw[sizeof value];
        std::memcpy(raw, &value, sizeof value);
        bytes.insert(bytes.end(), raw, raw + sizeof value);
    }
    void PutText(const std::string& text) {
        Put(static_cast<uint32_t>(text.size()));
        bytes.insert(bytes.end(), text.begin(), text.end());
    }
    // Picks the smallest form that keeps the value among the real numbers: 0.5 is the same as a
    // float and takes 5 bytes with its tag, but 0.1 as a double isn't and takes 9. NaN needs its
    // own test because it doesn't equal itself. -0.0 goes to the float, which keeps its sign.
    void PutNumber(const Json& json) {
        if (json.IsInteger() && !IsNegativeZero(json.AsDouble())) {
            PutTag(Tag::Integer);
            Put(json.AsInteger());
        } else if (json.AsFloat() == json.AsDouble() || std::isnan(json.AsDouble())) {
            PutTag(Tag::Single);
            Put(json.AsFloat());
        } else {
            PutTag(Tag::Double);
            Put(json.AsDouble());
        }
    }
};

// Keeps a reference to the bytes, which must outlive the reader. Every read goes through Take or
// TakeText, which check the remaining size first.
class BinaryReader {
  public:
    explicit BinaryReader(const std::vector<uint8_t>& bytes) : m_Bytes(bytes) {}

    bool Read(Json& json, int depth = 0) {
        uint8_t tag = 0;
        // Lists at depths 0 to 199 may hold plain values at depth 200, so everything that the text
        // reader accepts can also be read here.
        if (depth > Limits::JsonNesting || !Take(tag)) return false;
        switch (static_cast<Tag>(tag)) {
            case Tag::Null:
                json = Json();
                return true;
            case Tag::False:
                json = Json(false);
                return true;
            case Tag::True:
                json = Json(true);
                return true;
            case Tag::Integer:
                return TakeNumber<int64_t>(json);
            case Tag::Single:
                return TakeNumber<float>(json);
            case Tag::Double:
                return TakeNumber<double>(json);
            case Tag::Text: {
                std::string text;
                if (!TakeText(text)) return false;
                json = Json(std::move(text));
                return true;
            }
            case Tag::Array:
                return ReadItems(json, depth);
            case Tag::Object:
                return ReadMembers(json, depth);
        }
        // Reached by a byte that is no tag, such as 9.
        return false;
    }
    bool AtEnd() const { return m_Offset == m_Bytes.size(); }

  private:
    template <class Number>
    bool Take(Number& value) {
        // m_Offset never exceeds the size, so the difference can't wrap around. TakeText compares
        // in the same way, where a sum with a huge stored size might.
        if (m_Bytes.size() - m_Offset < sizeof value) return false;
        std::memcpy(&value, m_Bytes.data() + m_Offset, sizeof value);
        m_Offset += sizeof value;
        return true;
    }
    template <class Number>
    bool TakeNumber(Json& json) {
        Number value{};
        if (!Take(value)) return false;
        json = Json(value);
        return true;
    }
    bool TakeText(std::string& text) {
        uint32_t size = 0;
        if (!Take(size) || m_Bytes.size() - m_Offset < size) return false;
        text.assign(m_Bytes.begin() + m_Offset, m_Bytes.begin() + m_Offset + size);
        m_Offset += size;
        return true;
    }
    // The stored count of a damaged file can be huge, so no memory is reserved for it.
    bool ReadItems(Json& json, int depth) {
        uint32_t count = 0;
        if (!Take(count)) return false;
        json = Json::NewArray();
        // Every item takes at least its tag byte, so a count that is too large fails as soon as
        // the bytes run out.
        for (uint32_t i = 0; i < count; i++) {
            Json item;
            if (!Read(item, depth + 1)) return false;
            json.Add(std::move(item));
        }
        return true;
    }
    bool ReadMembers(Json& json, int depth) {
        uint32_t count = 0;
        if (!Take(count)) return false;
        json = Json::NewObject();
        for (uint32_t i = 0; i < count; i++) {
            std::string key;
            Json value;
            if (!TakeText(key) || !Read(value, depth + 1)) return false;
            // Add doesn't look for an equal key, so repeated keys and their order survive.
            json.Add(std::move(key), std::move(value));
        }
        return true;
    }

    const std::vector<uint8_t>& m_Bytes;
    size_t m_Offset = 0;
};

}  // namespace

std::vector<uint8_t> ToBytes(const Json& json) {
    BinaryWriter writer;
    writer.Write(json);
    // A member of a local object isn't moved by a plain return, so without std::move all bytes
    // would be copied.
    return std::move(writer.bytes);
}

bool FromBytes(const std::vector<uint8_t>& bytes, Json& json) {
    BinaryReader reader(bytes);
    // Bytes left over after a complete value also count as damage.
    if (reader.Read(json) && reader.AtEnd()) return true;
    json = Json();
    return false;
}

}  // namespace engine
