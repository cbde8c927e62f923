#pragma once

#include <string>

#include "engine/content/Fields.h"
#include "engine/math/Vector3.h"

class RecordArchive;

struct FlyingObjectProxy {
    engine::Vector3 m_Pos;
    engine::Vector3 m_Scale;  // zero leaves the template's
    std::string m_PrefabName;
    std::string m_UndoGuid;  // for the editor's undo, never written

    void SerializeBinary(RecordArchive& archive);
    FIELDS(FlyingObjectProxy)
};
