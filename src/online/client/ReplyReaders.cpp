/*
 * Parses the texts of replies and converts single members of the result. A text is measured before
 * it is parsed, and the readers then fetch a member, if need be under its second name, and turn it
 * into a text, number or flag. Texts are cut to a maximum length on the way, so callers can store
 * them as they are.
 */
#include "online/client/ReplyReaders.h"

#include <algorithm>
#include <charconv>

#include "engine/core/Limits.h"
#include "engine/core/Utf8.h"
#include "engine/math/Numbers.h"

namespace ResponseData {

using engine::Json;

namespace {

const Json& MemberOrOther(const Json& object, std::string_view key, std::string_view otherKey) {
    return otherKey.empty() || object.Find(key) ? object[key] : object[otherKey];
}

// Cuts what is longer than any text that players can write. What is left can be shown at once, and stored.
std::string TextOf(const Json& value) {
    constexpr int MaxCharacters = 10'000;
    return std::string(engine::CutToCharacters(value.AsText(), MaxCharacters));
}

// Writes a number like "12", "0.5" or "1.234568E+07".
std::string WithSevenDigits(float number) {
    // The longest result has 13 characters, such as "-1.234568e-38", so it fits and the error code
    // needn't be checked.
    char digits[32];
    char* end = std::to_chars(digits, std::end(digits), number, std::chars_format::general, 7).ptr;
    std::replace(digits, end, 'e', 'E');
    return {digits, end};
}

}  // namespace

Json ParseReply(std::string_view text) {
    return ParseReplyWithinLimits(text).value_or(Json());
}

std::optional<Json> ParseReplyWithinLimits(std::string_view text) {
    // Each value except the outermost has one of these characters before it or before its key, so
    // the count is an upper bound found without building anything: [1,2] counts 2. Such characters
    // inside texts count too.
    const auto precedesValue = [](char c) { return c == ',' || c == '[' || c == '{'; };
    if (std::ranges::count_if(text, precedesValue) > engine::Limits::jsonReplyValues) return std::nullopt;
    std::string error;
    Json json = Json::Parse(text, error);
    // Only this error gives nullopt. Text that isn't valid JSON comes back as null, which callers
    // read as a reply without values.
    if (error == engine::Limits::JsonTooDeep) return std::nullopt;
    return json;
}

std::string ParseStringSafe(const Json& object, std::string_view key, std::string_view otherKey) {
    const Json& value = MemberOrOther(object, key, otherKey);
    return value.IsNull() || value.IsText() ? TextOf(value) : WithSevenDigits(value.AsFloat());
}

std::string ParsePathSafe(const Json& object, std::string_view key) {
    return TextOf(object[key]);
}

int ParseIntSafe(const Json& object, std::string_view key, std::string_view otherKey) {
    return engine::ToInt(MemberOrOther(object, key, otherKey).AsFloat());
}

float ParseFloatSafe(const Json& object, std::string_view key) {
    return object[key].AsFloat();
}

bool ParseBoolSafe(const Json& object, std::string_view key) {
    return object[key].AsBool();
}

std::string ExtractString(const Json& object, std::string_view key) {
    // A member with this name that isn't a text is passed over, and the search goes on.
    for (const auto& [name, value] : object.Members())
        if (name == key && value.IsText()) return TextOf(value);
    return {};
}

std::string ShortLine(std::string_view text, int maxCharacters) {
    std::string line(engine::CutToCharacters(text, maxCharacters));
    // The parameter must be unsigned: the bytes of a character such as "é" are above 127, would be
    // negative as signed values, and would turn into blanks.
    std::ranges::replace_if(
        line, [](unsigned char c) { return c < ' '; }, ' ');
    return line;
}

}  // namespace ResponseData
