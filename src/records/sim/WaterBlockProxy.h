#pragma once

#include <string>

#include "engine/content/Fields.h"
#include "engine/math/Vector3.h"

class RecordArchive;

struct WaterBlockProxy {
    engine::Vector3 m_Pos;
    float m_Width = 0.0f;
    float m_Height = 0.0f;
    bool m_LockPosition = false;
    std::string m_UndoGuid;  // for the editor's undo, never written

    void SerializeBinary(RecordArchive& archive);
    FIELDS(WaterBlockProxy)
};
