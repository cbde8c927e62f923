#pragma once

#include <string>

namespace engine {

class FieldReader;
class FieldWriter;
class Json;

// A field that names a text of the tables, or none. A content file that names an unknown one is told so.
struct TextKey : std::string {
    using std::string::string;
    TextKey(std::string key) : std::string(std::move(key)) {}
};

void ReadValue(TextKey& key, const Json& json, FieldReader& reader);
Json WriteValue(const TextKey& key, FieldWriter& writer);

}  // namespace engine
