#pragma once

#include <cstdint>
#include <string>

#include "engine/content/Fields.h"
#include "engine/math/Vector3.h"
#include "records/level/TerrainIslandType.h"

class RecordArchive;

// A bank or an island of a saved level. Its template is chosen by type and variant from the level's theme;
// m_PrefabName is ignored.
struct TerrainIslandProxy {
    engine::Vector3 m_Pos;
    std::string m_PrefabName;
    float m_HeightAdded = 0.0f;
    // Height of the water on the island's right side.
    float m_RightEdgeWaterHeight = 0.0f;
    TerrainIslandType m_TerrainIslandType = TerrainIslandType::Bookend;
    int32_t m_VariantIndex = 0;
    bool m_Flipped = false;
    bool m_LockPosition = false;
    std::string m_UndoGuid;  // identifies the island for the editor's undo; never saved

    void SerializeBinary(RecordArchive& archive);
    FIELDS(TerrainIslandProxy)
};
