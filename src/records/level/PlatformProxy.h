#pragma once

#include <string>

#include "engine/content/Fields.h"
#include "engine/math/Vector2.h"

class RecordArchive;

struct PlatformProxy {
    engine::Vector2 m_Pos;
    float m_Width = 0.0f;
    float m_Height = 0.0f;
    bool m_Flipped = false;
    bool m_Solid = false;
    std::string m_UndoGuid;  // for the editor's undo, never written

    void SerializeBinary(RecordArchive& archive);
    FIELDS(PlatformProxy)
};
