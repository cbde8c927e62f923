#pragma once

#include <string>

namespace engine {
struct TypeInfo;
}

// Writes records that have a field list (FIELDS) to files, and reads them back. Every failure throws
// std::runtime_error, also when the file holds a record of another type.
namespace Common::File::Serialize {

enum class Format { Binary, Json, PrettyJson, Xml };

// With `append`, the record is added to the end of an existing file. Read returns the first record of the
// file; a JSON file must hold only one.
void Write(const std::string& path, Format format, const engine::TypeInfo& type, const void* record,
           bool append);
void Read(const std::string& path, Format format, const engine::TypeInfo& type, void* record);

template <class T>
void WriteToBinaryFile(const std::string& path, const T& record, bool append = false) {
    Write(path, Format::Binary, T::StaticType(), &record, append);
}
template <class T>
void WriteToJsonFile(const std::string& path, const T& record, bool append = false,
                     bool prettyPrint = false) {
    Write(path, prettyPrint ? Format::PrettyJson : Format::Json, T::StaticType(), &record, append);
}
template <class T>
void WriteToXmlFile(const std::string& path, const T& record, bool append = false) {
    Write(path, Format::Xml, T::StaticType(), &record, append);
}

template <class T>
T ReadFromBinaryFile(const std::string& path) {
    T record;
    Read(path, Format::Binary, T::StaticType(), &record);
    return record;
}
template <class T>
T ReadFromJsonFile(const std::string& path) {
    T record;
    Read(path, Format::Json, T::StaticType(), &record);
    return record;
}
template <class T>
T ReadFromXmlFile(const std::string& path) {
    T record;
    Read(path, Format::Xml, T::StaticType(), &record);
    return record;
}

}  // namespace Common::File::Serialize
