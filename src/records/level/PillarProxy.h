#pragma once

#include <string>

#include "engine/content/Fields.h"
#include "engine/math/Vector3.h"

class RecordArchive;

// A decorative pillar of a saved level.
struct PillarProxy {
    engine::Vector3 m_Pos;
    float m_Height = 0.0f;
    std::string m_PrefabName;
    std::string m_UndoGuid;  // identifies the pillar for the editor's undo; never saved

    void SerializeBinary(RecordArchive& archive);
    FIELDS(PillarProxy)
};
