/*
 * Holds two switches that SandboxLayoutData stores right behind the budget; both are off by
 * default.
 */
#pragma once

#include "engine/content/Fields.h"

class RecordArchive;

// The options of a saved level.
struct SandboxSettingsProxy {
    bool m_HydraulicControllerEnabled = false;
    bool m_Unbreakable = false;

    bool operator==(const SandboxSettingsProxy&) const = default;
    void SerializeBinary(RecordArchive& archive);
    FIELDS(SandboxSettingsProxy)
};
