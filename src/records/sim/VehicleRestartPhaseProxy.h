#pragma once

#include <string>

#include "engine/content/Fields.h"

class RecordArchive;

// The moment at which a vehicle that has stopped at a checkpoint drives on, as saved with the level.
struct VehicleRestartPhaseProxy {
    float m_TimeDelaySeconds = 0.0f;
    std::string m_Guid;
    std::string m_VehicleGuid;
    std::string m_UndoGuid;  // identifies the phase for the editor's undo; never saved

    void SerializeBinary(RecordArchive& archive);
    FIELDS(VehicleRestartPhaseProxy)
};
