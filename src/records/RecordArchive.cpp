/*
 * Turns single values into bytes or back, as m_IsReading decides. Reading takes them from m_Source
 * and moves m_Offset on; writing appends to m_Written. Vectors and quaternions pass through the
 * float overload, one component at a time.
 */
#include "records/RecordArchive.h"

#include <cmath>

void RecordArchive::Serialize(int32_t& value) {
    if (m_IsReading) {
        value = ByteSerializer::DeserializeInt(m_Source, m_Offset);
    } else {
        ByteSerializer::SerializeInt(m_Written, value);
    }
}

void RecordArchive::Serialize(float& value) {
    // Once false, the flag stays false. It is meaningful only when writing, as in
    // HasOnlyFiniteNumbers: on a read, this tests the old value, before the stored one replaces
    // it.
    m_HasOnlyFiniteNumbers = m_HasOnlyFiniteNumbers && std::isfinite(value);
    if (m_IsReading) {
        value = ByteSerializer::DeserializeFloat(m_Source, m_Offset);
    } else {
        ByteSerializer::SerializeFloat(m_Written, value);
    }
}

void RecordArchive::Serialize(bool& value) {
    if (m_IsReading) {
        value = ByteSerializer::DeserializeBool(m_Source, m_Offset);
    } else {
        ByteSerializer::SerializeBool(m_Written, value);
    }
}

void RecordArchive::Serialize(std::string& value) {
    if (m_IsReading) {
        value = ByteSerializer::DeserializeString(m_Source, m_Offset);
    } else {
        ByteSerializer::SerializeString(m_Written, value);
    }
}

void RecordArchive::Serialize(engine::Vector2& value) {
    (*this)(value.x, value.y);
}

void RecordArchive::Serialize(engine::Vector3& value) {
    (*this)(value.x, value.y, value.z);
}

void RecordArchive::Serialize(engine::Quaternion& value) {
    (*this)(value.x, value.y, value.z, value.w);
}

// Bypasses the float overload, so a color never changes m_HasOnlyFiniteNumbers.
void RecordArchive::Serialize(engine::Color& value) {
    if (m_IsReading) {
        value = ByteSerializer::DeserializeColor(m_Source, m_Offset);
    } else {
        ByteSerializer::SerializeColor(m_Written, value);
    }
}
