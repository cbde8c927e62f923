/*
 * Reads and writes one piece of ground, leaving out its undo id.
 */
#include "records/level/TerrainIslandProxy.h"

#include "engine/content/FieldValues.h"
#include "records/RecordArchive.h"

void TerrainIslandProxy::SerializeBinary(RecordArchive& archive) {
    archive(m_Pos, m_PrefabName, m_HeightAdded, m_RightEdgeWaterHeight, m_TerrainIslandType, m_VariantIndex,
            m_Flipped);
    // Files before version 6 lack this flag, so it stays false.
    if (archive.Since(6)) archive(m_LockPosition);
}

FIELDS_OF(TerrainIslandProxy, m_Pos, m_PrefabName, m_HeightAdded, m_RightEdgeWaterHeight, m_TerrainIslandType,
          m_VariantIndex, m_Flipped, m_LockPosition)
