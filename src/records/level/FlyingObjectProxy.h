#pragma once

#include <string>

#include "engine/content/Fields.h"
#include "engine/math/Vector3.h"

class RecordArchive;

// An obstacle of a saved level that hangs in the air, such as a balloon.
struct FlyingObjectProxy {
    engine::Vector3 m_Pos;
    engine::Vector3 m_Scale;  // zero keeps the scale of the template
    std::string m_PrefabName;
    std::string m_UndoGuid;  // identifies the object for the editor's undo; never saved

    void SerializeBinary(RecordArchive& archive);
    FIELDS(FlyingObjectProxy)
};
