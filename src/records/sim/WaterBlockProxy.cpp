/*
 * Reads and writes a stretch of water.
 */
#include "records/sim/WaterBlockProxy.h"

#include "engine/content/FieldValues.h"
#include "records/RecordArchive.h"

void WaterBlockProxy::SerializeBinary(RecordArchive& archive) {
    archive(m_Pos, m_Width, m_Height);
    // Stays false for files before version 12.
    if (archive.Since(12)) archive(m_LockPosition);
}

FIELDS_OF(WaterBlockProxy, m_Pos, m_Width, m_Height, m_LockPosition)
