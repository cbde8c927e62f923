#pragma once

#include <string>

namespace engine {

class FieldReader;
class FieldWriter;
class Json;

// A field with the key of a text in content/texts/. May be empty. An unknown key in a content file is logged
// as an error.
struct TextKey : std::string {
    using std::string::string;
    TextKey(std::string key) : std::string(std::move(key)) {}
};

void ReadValue(TextKey& key, const Json& json, FieldReader& reader);
Json WriteValue(const TextKey& key, FieldWriter& writer);

}  // namespace engine
