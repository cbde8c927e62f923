#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Json.h"

// Functions that read values from the service's JSON replies. They never fail: a value that is missing or of
// another type reads as empty or zero. Numbers are read as single-precision floats. `otherKey` is used only
// if `key` is absent.
namespace ResponseData {

engine::Json ParseReply(std::string_view text);  // null if the text isn't valid JSON
// Like ParseReply, but returns nullopt if the text has too many values or is nested too deeply. Its download
// then counts as failed.
std::optional<engine::Json> ParseReplyWithinLimits(std::string_view text);

// ParseStringSafe reads a value that is neither a text nor null as a number, and writes it with up to seven
// digits. ParsePathSafe, for addresses, and ExtractString only read texts.
std::string ParseStringSafe(const engine::Json& object, std::string_view key, std::string_view otherKey = {});
std::string ParsePathSafe(const engine::Json& object, std::string_view key);
int ParseIntSafe(const engine::Json& object, std::string_view key, std::string_view otherKey = {});
float ParseFloatSafe(const engine::Json& object, std::string_view key);
bool ParseBoolSafe(const engine::Json& object, std::string_view key);
std::string ExtractString(const engine::Json& object, std::string_view key);  // the first text with this name
// Makes one short line of a name, a title or the like. The limit leaves room for all that players can write
// in such a field, and for all that the game sends.
std::string ShortLine(std::string_view text, int maxCharacters = 100);

template <class Record>
Record Read(const engine::Json& json) {
    Record record;
    record.Populate(json);
    return record;
}

template <class Record>
std::shared_ptr<Record> ReadShared(const engine::Json& json) {
    return std::make_shared<Record>(Read<Record>(json));
}

template <class Record>
std::optional<Record> ReadUnlessNull(const engine::Json& json) {
    if (json.IsNull()) return std::nullopt;
    return Read<Record>(json);
}

// Calls `read` for each element. Returns an empty list if `array` isn't an array.
template <class Result>
std::vector<Result> ReadList(const engine::Json& array, Result (*read)(const engine::Json&)) {
    std::vector<Result> list;
    for (const engine::Json& element : array.Items()) list.push_back(read(element));
    return list;
}

}  // namespace ResponseData
