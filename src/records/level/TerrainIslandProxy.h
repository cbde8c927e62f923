#pragma once

#include <cstdint>
#include <string>

#include "engine/content/Fields.h"
#include "engine/math/Vector3.h"
#include "records/level/TerrainIslandType.h"

class RecordArchive;

// The theme's template with this type and variant makes the island, whatever its stored name.
struct TerrainIslandProxy {
    engine::Vector3 m_Pos;
    std::string m_PrefabName;
    float m_HeightAdded = 0.0f;
    float m_RightEdgeWaterHeight = 0.0f;
    TerrainIslandType m_TerrainIslandType = TerrainIslandType::Bookend;
    int32_t m_VariantIndex = 0;
    bool m_Flipped = false;
    bool m_LockPosition = false;
    std::string m_UndoGuid;  // for the editor's undo, never written

    void SerializeBinary(RecordArchive& archive);
    FIELDS(TerrainIslandProxy)
};
