#pragma once

#include <string>

#include "engine/content/Fields.h"
#include "engine/math/Vector3.h"

class RecordArchive;

struct RockProxy {
    engine::Vector3 m_Pos;
    engine::Vector3 m_Scale;  // zero leaves the template's
    std::string m_PrefabName;
    bool m_Flipped = false;
    std::string m_UndoGuid;  // for the editor's undo, never written

    void SerializeBinary(RecordArchive& archive);
    FIELDS(RockProxy)
};
