#pragma once

#include <string>

#include "engine/content/Fields.h"
#include "engine/math/Vector2.h"

class RecordArchive;

// A checkpoint of a saved level.
struct CheckpointProxy {
    engine::Vector2 m_Pos;
    std::string m_PrefabName;
    std::string m_VehicleGuid;
    std::string m_VehicleRestartPhaseGuid;
    bool m_TriggerTimeline = false;
    bool m_StopVehicle = false;
    bool m_ReverseVehicleOnRestart = false;
    std::string m_Guid;
    std::string m_UndoGuid;  // identifies the checkpoint for the editor's undo; never saved

    void SerializeBinary(RecordArchive& archive);
    FIELDS(CheckpointProxy)
};
