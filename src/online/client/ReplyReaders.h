#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Json.h"

// How replies are read. Nothing here fails: what is missing or of another type gives an empty value. Numbers
// are single-precision, and the alternative key counts only where the first is absent.
namespace ResponseData {

engine::Json ParseReply(std::string_view text);  // null for a text that is no JSON
// The same, but none for a text that is too long or nested too deeply: its download counts as failed.
std::optional<engine::Json> ParseReplyWithinLimits(std::string_view text);

// Any other value than a text or null is read as a number, and written with up to seven digits.
std::string ParseStringSafe(const engine::Json& object, std::string_view key, std::string_view otherKey = {});
std::string ParsePathSafe(const engine::Json& object, std::string_view key);
int ParseIntSafe(const engine::Json& object, std::string_view key, std::string_view otherKey = {});
float ParseFloatSafe(const engine::Json& object, std::string_view key);
bool ParseBoolSafe(const engine::Json& object, std::string_view key);
std::string ExtractString(const engine::Json& object, std::string_view key);  // the first text of that name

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

// One result of `read` for each element; none for what is no array.
template <class Result>
std::vector<Result> ReadList(const engine::Json& array, Result (*read)(const engine::Json&)) {
    std::vector<Result> list;
    for (const engine::Json& element : array.Items()) list.push_back(read(element));
    return list;
}

}  // namespace ResponseData
