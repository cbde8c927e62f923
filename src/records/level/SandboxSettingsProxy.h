#pragma once

#include "engine/content/Fields.h"

class RecordArchive;

struct SandboxSettingsProxy {
    bool m_HydraulicControllerEnabled = false;
    bool m_Unbreakable = false;

    void SerializeBinary(RecordArchive& archive);
    FIELDS(SandboxSettingsProxy)
};
