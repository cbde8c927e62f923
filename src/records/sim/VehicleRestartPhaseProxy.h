#pragma once

#include <string>

#include "engine/content/Fields.h"

class RecordArchive;

struct VehicleRestartPhaseProxy {
    float m_TimeDelaySeconds = 0.0f;
    std::string m_Guid;
    std::string m_VehicleGuid;
    std::string m_UndoGuid;  // for the editor's undo, never written

    void SerializeBinary(RecordArchive& archive);
    FIELDS(VehicleRestartPhaseProxy)
};
