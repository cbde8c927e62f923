#pragma once

#include <string>

#include "engine/content/Fields.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Vector2.h"

class RecordArchive;

// The flag that a vehicle has to reach, as saved with the level.
struct VehicleStopTriggerProxy {
    engine::Vector2 m_Pos;
    engine::Quaternion m_Rot;
    float m_Height = 0.0f;
    float m_RotationDegrees = 0.0f;
    bool m_Flipped = false;
    std::string m_PrefabName;
    std::string m_StopVehicleGuid;
    std::string m_UndoGuid;  // identifies the flag for the editor's undo; never saved

    void SerializeBinary(RecordArchive& archive);
    FIELDS(VehicleStopTriggerProxy)
};
