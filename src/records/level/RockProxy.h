#pragma once

#include <string>

#include "engine/content/Fields.h"
#include "engine/math/Vector3.h"

class RecordArchive;

// A rock of a saved level.
struct RockProxy {
    engine::Vector3 m_Pos;
    engine::Vector3 m_Scale;  // zero keeps the scale of the template
    std::string m_PrefabName;
    bool m_Flipped = false;
    std::string m_UndoGuid;  // identifies the rock for the editor's undo; never saved

    void SerializeBinary(RecordArchive& archive);
    FIELDS(RockProxy)
};
