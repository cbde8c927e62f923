/*
 * Turns a record into JSON fields and those into the bytes of the chosen format, and goes the same
 * way back. Write encodes through ToFile, Read decodes through FromFile. Binary and XML records
 * carry their type name, which FromFile looks up; plain JSON carries none, so there only the
 * mistakes found by RecordFromJson can reveal a foreign record.
 */
#include "foundation/Serialize.h"

#include <stdexcept>

#include "engine/content/Content.h"
#include "engine/content/Fields.h"
#include "engine/core/Files.h"
#include "engine/core/Json.h"
#include "foundation/ByteSerializer.h"
#include "foundation/JsonXml.h"

using engine::Bytes;
using engine::Json;

namespace Common::File::Serialize {
namespace {

// Wraps the record in an object whose only key is its type name, so that reading a file of another type
// fails.
Json WithTypeName(const engine::TypeInfo& type, Json fields) {
    Json json = Json::NewObject();
    json.Add(type.name, std::move(fields));
    return json;
}

Bytes ToFile(Format format, const engine::TypeInfo& type, Json fields) {
    Bytes bytes;
    std::string text;
    if (format == Format::Binary)
        ByteSerializer::SerializeByteArray(bytes, engine::ToBytes(WithTypeName(type, std::move(fields))));
    else if (format == Format::Xml)
        text = ToXml(type.name, fields);
    else
        text = fields.ToText(format == Format::PrettyJson ? 4 : 0) + "\n";
    // For the binary format text is still empty, so this adds nothing.
    bytes.insert(bytes.end(), text.begin(), text.end());
    return bytes;
}

Json FromFile(Format format, const engine::TypeInfo& type, const Bytes& file) {
    const std::string_view text(reinterpret_cast<const char*>(file.data()), file.size());
    std::string error;
    // Covers indented files too: PrettyJson is a choice for writing only and has no branch here.
    if (format == Format::Json) {
        const Json json = Json::Parse(text, error);
        if (!error.empty()) throw std::runtime_error(error);
        return json;
    }
    Json wrapper;
    size_t offset = 0;
    if (format == Format::Xml)
        wrapper = FromXml(text);
    else if (!engine::FromBytes(ByteSerializer::DeserializeByteArray(file, offset), wrapper))
        throw std::runtime_error("no record");
    // Points into the local wrapper, so the fields have to be returned by value.
    const Json* fields = wrapper.Find(type.name);
    if (!fields) throw std::runtime_error("a record of another type");
    return *fields;
}

}  // namespace

void Write(const std::string& path, Format format, const engine::TypeInfo& type, const void* record,
           bool append) {
    // Appending rewrites the whole file. If there is none yet, the old content counts as empty.
    Bytes file = append ? engine::ReadFile(path).value_or(Bytes()) : Bytes();
    const Bytes added = ToFile(format, type, engine::RecordToJson(type, record));
    file.insert(file.end(), added.begin(), added.end());
    if (!engine::WriteFile(path, file)) throw std::runtime_error(path + ": cannot be written");
}

void Read(const std::string& path, Format format, const engine::TypeInfo& type, void* record) {
    const auto file = engine::ReadFile(path);
    if (!file) throw std::runtime_error(path + ": cannot be read");
    try {
        const auto mistakes = engine::RecordFromJson(type, record, FromFile(format, type, *file));
        // Thrown inside the try block so that the handler puts the path in front. Of several
        // mistakes only the first is reported.
        if (!mistakes.empty()) throw std::runtime_error(mistakes.front());
    } catch (const std::exception& error) {
        throw std::runtime_error(path + ": " + error.what());
    }
}

}  // namespace Common::File::Serialize
