#pragma once

#include <string>

#include "engine/content/Fields.h"

class RecordArchive;

// A hydraulics phase of a saved level: the moment at which pistons move and joints split.
struct HydraulicsPhaseProxy {
    float m_TimeDelaySeconds = 0.0f;
    std::string m_Guid;
    std::string m_UndoGuid;  // identifies the phase for the editor's undo; never saved

    void SerializeBinary(RecordArchive& archive);
    FIELDS(HydraulicsPhaseProxy)
};
