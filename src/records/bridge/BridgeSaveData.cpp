#include "records/bridge/BridgeSaveData.h"

#include <string>

#include "engine/content/FieldValues.h"
#include "records/RecordArchive.h"

engine::Bytes BridgeSaveData::SerializeBinary() const {
    return RecordArchive::Write(*this);
}

void BridgeSaveData::DeserializeBinary(std::span<const uint8_t> bytes, size_t& offset) {
    *this = RecordArchive::Read<BridgeSaveData>(bytes, offset);
}

void BridgeSaveData::SerializeBinary(RecordArchive& archive) {
    archive.Version(m_Version);
    if (archive.Before(2)) return;
    archive(m_BridgeJoints, m_BridgeEdges);
    if (archive.Since(7)) archive(m_BridgeSprings);
    archive(m_Pistons, m_HydraulicsController);
    if (archive.Since(5) && archive.Before(6)) archive.Discard<std::vector<std::string>>();
    if (archive.Since(6)) archive(m_Anchors);
    if (archive.Since(4) && archive.Before(9)) archive.Discard<bool>();
}

FIELDS_OF(BridgeSaveData, m_Version, m_BridgeJoints, m_BridgeEdges, m_BridgeSprings, m_Pistons,
          m_HydraulicsController, m_Anchors)
