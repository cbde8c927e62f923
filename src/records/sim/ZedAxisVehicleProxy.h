#pragma once

#include <string>

#include "engine/content/Fields.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Vector2.h"

class RecordArchive;

// A boat or plane of a saved level. It crosses the level along the z axis.
struct ZedAxisVehicleProxy {
    engine::Vector2 m_Pos;
    engine::Quaternion m_Rot;
    std::string m_PrefabName;
    std::string m_Guid;
    float m_TimeDelaySeconds = 0.0f;
    float m_Speed = 0.0f;
    float m_RotationDegrees = 0.0f;
    std::string m_UndoGuid;  // identifies the vehicle for the editor's undo; never saved

    void SerializeBinary(RecordArchive& archive);
    FIELDS(ZedAxisVehicleProxy)
};
