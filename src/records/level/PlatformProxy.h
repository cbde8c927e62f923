#pragma once

#include <string>

#include "engine/content/Fields.h"
#include "engine/math/Vector2.h"

class RecordArchive;

// A platform of a saved level: a level deck of planks on stilts.
struct PlatformProxy {
    engine::Vector2 m_Pos;
    float m_Width = 0.0f;
    float m_Height = 0.0f;
    bool m_Flipped = false;
    bool m_Solid = false;
    std::string m_UndoGuid;  // identifies the platform for the editor's undo; never saved

    void SerializeBinary(RecordArchive& archive);
    FIELDS(PlatformProxy)
};
