#pragma once

#include <cstdint>
#include <limits>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

#include "foundation/ByteSerializer.h"

// Reads or writes the bytes of records. Each record lists its stored fields once, for both directions:
//
//     void RockProxy::SerializeBinary(RecordArchive& archive) {
//         archive(m_Pos, m_Scale, m_PrefabName, m_Flipped);
//     }
//
// Fields that only some versions of a file contain stand behind Since() or Before(). Writing always produces
// the newest version and doesn't change the record, so SerializeBinary may be called on a const record.
class RecordArchive {
  public:
    using Bytes = engine::Bytes;
    using Source = ByteSerializer::Source;

    RecordArchive() = default;  // for writing
    RecordArchive(Source source, size_t offset) : m_IsReading(true), m_Source(source), m_Offset(offset) {}

    template <class Record>
    static Bytes Write(const Record& record) {
        RecordArchive archive;
        archive(const_cast<Record&>(record));
        return archive.TakeBytes();
    }
    // Moves `offset` to the first byte after the record. Throws if the bytes end too early, and then leaves
    // `offset` as it was.
    template <class Record>
    static Record Read(Source source, size_t& offset) {
        RecordArchive archive(source, offset);
        Record record;
        archive(record);
        offset = archive.m_Offset;
        return record;
    }

    // Returns false if a stored number is infinite or NaN. Reading accepts such numbers, so check a record
    // with this function before making a live object from it.
    template <class Record>
    static bool HasOnlyFiniteNumbers(const Record& record) {
        RecordArchive archive;
        archive(const_cast<Record&>(record));
        return archive.m_HasOnlyFiniteNumbers;
    }

    template <class... Values>
    void operator()(Values&... values) {
        (Serialize(values), ...);
    }
    // Skips a value that only old files contain.
    template <class Value>
    void Discard() {
        Value value{};
        Serialize(value);
    }

    // Handles the version number at the start of a record. It applies to the rest of that record and to the
    // records inside.
    void Version(int32_t& version) {
        Serialize(version);
        if (m_IsReading) m_Version = version;
    }
    bool Since(int32_t version) const { return m_Version >= version; }
    bool Before(int32_t version) const { return m_Version < version; }
    bool IsReading() const { return m_IsReading; }

    Bytes TakeBytes() { return std::move(m_Written); }

  private:
    void Serialize(int32_t& value);
    void Serialize(float& value);
    void Serialize(bool& value);
    void Serialize(std::string& value);
    void Serialize(engine::Vector2& value);
    void Serialize(engine::Vector3& value);
    void Serialize(engine::Quaternion& value);
    void Serialize(engine::Color& value);

    template <class Value>
    void Serialize(Value& value) {
        if constexpr (std::is_enum_v<Value>) {
            int32_t number = static_cast<int32_t>(value);
            Serialize(number);
            value = static_cast<Value>(number);
        } else {
            // A record inside may have a version number of its own, which must not affect the rest of this
            // one.
            const int32_t version = m_Version;
            value.SerializeBinary(*this);
            m_Version = version;
        }
    }
    // The stored count of a damaged file can be huge, so the list grows element by element and never
    // allocates for elements that aren't there.
    template <class Value>
    void Serialize(std::vector<Value>& list) {
        int32_t count = static_cast<int32_t>(list.size());
        Serialize(count);
        if (!m_IsReading) {
            for (Value& value : list) Serialize(value);
            return;
        }
        for (int32_t i = 0; i < count; i++) Serialize(list.emplace_back());
    }

    bool m_IsReading = false;
    bool m_HasOnlyFiniteNumbers = true;
    // Writing keeps this highest number, so Since() is always true then.
    int32_t m_Version = std::numeric_limits<int32_t>::max();
    Source m_Source;
    size_t m_Offset = 0;
    Bytes m_Written;
};
