#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/content/Fields.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Vector2.h"

class RecordArchive;

// A road vehicle of a saved level.
struct VehicleProxy {
    std::string m_DisplayName;  // part of the file format, but never used
    engine::Vector2 m_Pos;
    engine::Quaternion m_Rot;
    std::string m_PrefabName;
    float m_TargetSpeed = 0.0f;
    float m_Mass = 0.0f;
    float m_BrakingForceMultiplier = 1.0f;
    int32_t m_StrengthMethod = 0;  // part of the file format, but never used
    float m_Acceleration = 0.0f;
    float m_MaxSlope = 0.0f;  // part of the file format, but never used
    float m_DesiredAcceleration = 0.0f;
    float m_ShocksMultiplier = 1.0f;
    float m_RotationDegrees = 0.0f;
    float m_TimeDelaySeconds = 0.0f;
    bool m_IdleOnDownhill = false;
    bool m_Flipped = false;
    bool m_OrderedCheckpoints = false;
    std::string m_Guid;
    std::vector<std::string> m_CheckpointGuids;
    std::string m_UndoGuid;  // identifies the vehicle for the editor's undo; never saved

    void SerializeBinary(RecordArchive& archive);
    FIELDS(VehicleProxy)
};
