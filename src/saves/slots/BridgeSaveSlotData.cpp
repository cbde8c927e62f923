/*
 * Turns a slot into bytes and back. The format has no field names or tags, so both methods must
 * handle the same members in the same order with matching types. A change to one of them needs the
 * same change in the other, and makes existing files unreadable unless the version is taken into
 * account.
 */
#include "saves/slots/BridgeSaveSlotData.h"

#include <stdexcept>

#include "foundation/ByteSerializer.h"

engine::Bytes BridgeSaveSlotData::SerializeBinary() const {
    engine::Bytes bytes;
    ByteSerializer::SerializeInt(bytes, m_Version);
    ByteSerializer::SerializeInt(bytes, m_PhysicsVersion);
    ByteSerializer::SerializeString(bytes, m_DisplayName);
    ByteSerializer::SerializeString(bytes, m_SlotFilename);
    ByteSerializer::SerializeInt(bytes, m_Budget);
    // The cast to unsigned and the one back in DeserializeBinary cancel out, so negative values
    // survive too.
    ByteSerializer::SerializeUlong(bytes, static_cast<uint64_t>(m_LastWriteTimeTicks));
    ByteSerializer::SerializeByteArray(bytes, m_Bridge);
    ByteSerializer::SerializeByteArray(bytes, m_Thumb);
    ByteSerializer::SerializeBool(bytes, m_UsingUnlimitedMaterials);
    ByteSerializer::SerializeBool(bytes, m_UsingUnlimitedBudget);
    return bytes;
}

void BridgeSaveSlotData::DeserializeBinary(std::span<const uint8_t> bytes) {
    // Each call reads at this offset and moves it past what it has read, so the order of these
    // lines is the file format.
    size_t offset = 0;
    m_Version = ByteSerializer::DeserializeInt(bytes, offset);
    m_PhysicsVersion = ByteSerializer::DeserializeInt(bytes, offset);
    m_DisplayName = ByteSerializer::DeserializeString(bytes, offset);
    m_SlotFilename = ByteSerializer::DeserializeString(bytes, offset);
    m_Budget = ByteSerializer::DeserializeInt(bytes, offset);
    m_LastWriteTimeTicks = static_cast<int64_t>(ByteSerializer::DeserializeUlong(bytes, offset));
    m_Bridge = ByteSerializer::DeserializeByteArray(bytes, offset);
    m_Thumb = ByteSerializer::DeserializeByteArray(bytes, offset);
    m_UsingUnlimitedMaterials = ByteSerializer::DeserializeBool(bytes, offset);
    m_UsingUnlimitedBudget = ByteSerializer::DeserializeBool(bytes, offset);
    // A crash can leave a file of zeros. That would be read as an empty bridge that costs nothing.
    if (m_SlotFilename.empty()) throw std::runtime_error("not a slot");
}
