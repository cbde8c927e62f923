#pragma once

#include <string>

#include "engine/content/Fields.h"
#include "engine/math/Vector3.h"

class RecordArchive;

// A stretch of water of a saved level.
struct WaterBlockProxy {
    engine::Vector3 m_Pos;
    float m_Width = 0.0f;
    float m_Height = 0.0f;
    bool m_LockPosition = false;
    std::string m_UndoGuid;  // identifies the water for the editor's undo; never saved

    void SerializeBinary(RecordArchive& archive);
    FIELDS(WaterBlockProxy)
};
